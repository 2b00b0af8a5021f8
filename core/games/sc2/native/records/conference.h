#pragma once
#include <cstdint>
#include <optional>
#include <vector>

namespace sc2 {

/// One shard of a public channel.
struct ConferenceDescription {
    std::uint32_t conference_id = 0;
    std::uint32_t locale = 0;
    std::uint16_t channel_name_id = 0;
    std::uint16_t shard = 0;
    std::uint16_t sort_order = 0;
    std::uint16_t max_members = 0;
    std::uint32_t target_proportion_bits = 0;

    bool operator==(ConferenceDescription const&) const = default;
};

/// A page of the catalog of public channels.
struct ConferenceDescriptions {
    std::vector<ConferenceDescription> entries;
    bool is_last = false;

    bool operator==(ConferenceDescriptions const&) const = default;
};

struct ConferenceMemberCount {
    std::uint32_t conference_id = 0;
    std::uint16_t members = 0;
    bool full = false;

    bool operator==(ConferenceMemberCount const&) const = default;
};

/// A page of the member counts of public channels.
struct ConferenceMemberCounts {
    std::vector<ConferenceMemberCount> entries;
    bool is_last = false;
    std::optional<std::int32_t> sampled_at;

    bool operator==(ConferenceMemberCounts const&) const = default;
};

} // namespace sc2
