#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace sc2 {

/// An invitation into a group. The last four members are the invited character's handle.
struct ClubInviteAction {
    std::uint32_t club_id = 0;
    std::uint32_t program = 0;
    /// The handle's region.
    std::uint8_t member_kind = 0;
    std::uint32_t member_realm = 0;
    std::uint64_t member_id = 0;

    bool operator==(ClubInviteAction const&) const = default;
};

/// A group as lists show it.
struct ClubSummary {
    std::uint32_t club_id = 0;
    std::optional<std::string> name;
    std::uint8_t kind = 0;
    std::uint8_t category = 0;
    bool is_private = false;
    std::optional<std::uint32_t> member_count;
    std::optional<std::uint32_t> online;

    bool operator==(ClubSummary const&) const = default;
};

/// The groups that a search found.
struct ClubSearch {
    std::vector<std::uint32_t> club_ids;

    bool operator==(ClubSearch const&) const = default;
};

/// The groups that the client requested by id.
struct ClubInfo {
    std::vector<ClubSummary> clubs;

    bool operator==(ClubInfo const&) const = default;
};

/// The groups a character belongs to.
struct ClubSummaries {
    std::vector<ClubSummary> clubs;

    bool operator==(ClubSummaries const&) const = default;
};

/// The clan of a character, as requested by the client.
struct MemberClanTag {
    std::uint32_t token = 0;
    std::uint16_t result = 0;
    std::optional<std::uint32_t> club_id;
    std::optional<std::string> tag;

    bool operator==(MemberClanTag const&) const = default;
};

} // namespace sc2
