#pragma once

#include "core/games/sc2/chat/events.h"
#include "system/clock.h"

#include <map>
#include <set>

namespace app {

/// What is known of a group or clan.
struct GroupRecord {
    static constexpr std::uint8_t clan_type = 2;

    std::optional<std::string> name;
    std::optional<std::uint32_t> member_count;
    std::optional<std::uint32_t> online_count;
    bool is_private = false;
    std::uint8_t type = 0;
    std::uint8_t category = 0;
};

/// The public channels and how full they are. The same for every account.
struct ChannelDirectory {
    std::map<std::uint16_t, std::string> public_channels;
    std::map<std::uint16_t, std::set<std::uint32_t>> conferences; ///< The shards of each channel.
    std::map<std::uint32_t, std::uint16_t> conference_members;
    bool directory_complete = false;

    void apply(sc2::chat::PublicChannelCatalog const&);
    void apply(sc2::chat::ConferenceDirectory const&);
    void apply(sc2::chat::ConferenceMemberCounts const&);

    /// Over all its shards. None for a channel that the directory doesn't list.
    std::optional<std::uint64_t> member_count(std::uint16_t channel_id) const;
    /// What a typed name means: a public channel by name or number, or else a private one.
    sc2::ConversationKey channel_key_for_name(std::string_view) const;
};

/// The groups that the account belongs to or has come across.
struct GroupDirectory {
    /// A search that waits for the typing to pause.
    struct Search {
        std::string query;
        Instant due;
    };

    std::map<std::uint32_t, GroupRecord> records;
    std::set<std::uint32_t> own;
    std::vector<std::uint32_t> found; ///< By the last search.
    std::optional<Search> search;

    void apply(sc2::chat::ClubDetails const&);
    std::optional<std::string> name_of(std::uint32_t group_id) const;
};

} // namespace app
