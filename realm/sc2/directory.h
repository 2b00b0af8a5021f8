#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// The public channels, groups and error codes of the StarCraft II service.

namespace realm {

struct PublicChannel {
    std::uint16_t id;
    std::string_view name;
    /// Shown as full, and refuses every join.
    bool is_full = false;
};

/// Every public channel has a single shard.
constexpr std::uint16_t only_shard = 1;

std::span<PublicChannel const> public_channels();
PublicChannel const* find_public_channel(std::uint16_t id);

namespace channel_id {
constexpr std::uint16_t general = 1028;
constexpr std::uint16_t looking_for_team = 1029;
constexpr std::uint16_t strategy = 1030;
constexpr std::uint16_t co_op = 1031;
constexpr std::uint16_t arcade = 1032;
constexpr std::uint16_t tournament = 1033;
} // namespace channel_id

enum class ClubKind : std::uint8_t { Group = 1, Clan = 2 };

enum class ClubCategory : std::uint8_t {
    Community = 1,
    Barcraft,
    EsportsTeam,
    Coaching,
    Company,
    Region,
    School,
    Shoutcast,
    Other,
    EsportsLeague,
    Arcade,
    InternetCafe,
};

struct Club {
    std::uint32_t id;
    std::string_view name;
    ClubKind kind;
    ClubCategory category;
    std::uint32_t member_count;
    /// Only members may join the group's channel.
    bool is_private = false;
};

std::span<Club const> clubs();
Club const* find_club(std::uint32_t id);

namespace club_id {
/// A clan to which every client's character belongs from the start.
constexpr std::uint32_t night_shift = 7001;
/// A private group, which can only be joined with an invitation.
constexpr std::uint32_t war_council = 7002;
} // namespace club_id

namespace error_code {
constexpr std::uint16_t not_exists = 4;
constexpr std::uint16_t target_offline = 45;
constexpr std::uint16_t channel_full = 10000;
constexpr std::uint16_t no_channel = 10001;
constexpr std::uint16_t already_member = 10003;
constexpr std::uint16_t too_many_channels = 10017;
constexpr std::uint16_t no_club = 11001;
constexpr std::uint16_t not_club_member = 11002;
} // namespace error_code

struct ErrorText {
    std::uint16_t code;
    std::string_view text;
};

std::span<ErrorText const> error_texts();

} // namespace realm
