#pragma once

#include "core/games/sc2/chat/events.h"
#include "system/clock.h"

#include <map>
#include <set>

namespace app {

/// The details of a group or clan that the service has reported.
struct GroupRecord {
    static constexpr std::uint8_t clan_type = 2;

    std::optional<std::string> name;
    std::optional<std::uint32_t> member_count;
    std::optional<std::uint32_t> online_count;
    bool is_private = false;
    std::uint8_t type = 0;
    std::uint8_t category = 0;
};

/// The public channels and their member counts. Kept at a sign-out, since they are the same for every account.
struct ChannelDirectory {
    std::map<std::uint16_t, std::string> public_channels;
    std::map<std::uint16_t, std::set<std::uint32_t>> conferences; ///< The shards of each channel, by channel id.
    std::map<std::uint32_t, std::uint16_t> conference_members;
    bool directory_complete = false;

    void apply(sc2::chat::PublicChannelCatalog const&);
    void apply(sc2::chat::ConferenceDirectory const&);
    void apply(sc2::chat::ConferenceMemberCounts const&);

    /// Returns the number of members on all of the channel's shards. None if the directory doesn't list the channel.
    std::optional<std::uint64_t> member_count(std::uint16_t channel_id) const;
};

/// The account's own groups, and all other groups whose details the service has reported.
struct GroupDirectory {
    /// A search that is sent once the user pauses typing.
    struct Search {
        std::string query;
        Instant due;
    };

    std::map<std::uint32_t, GroupRecord> records;
    std::set<std::uint32_t> own;
    std::vector<std::uint32_t> found; ///< The results of the last search.
    std::optional<Search> search;

    void apply(sc2::chat::ClubDetails const&);
    std::optional<std::string> name_of(std::uint32_t group_id) const;
};

} // namespace app
