#pragma once

#include "app/chat/roster.h"
#include "app/products/sc2/model/channel_member.h"

#include <set>
#include <vector>

namespace app {

struct OpenChannel;
struct SocialEntry;

/// Returns the name in lower case and without its clan prefix, for comparing and sorting.
std::string name_key(std::string_view display_name);

using People = std::set<WhisperTarget>;

/// The user, and the clans, party and friends of the user.
struct RelationContext {
    People own, party, friends;
    std::set<std::string> own_clan_tags; ///< In lower case.
    std::set<std::string> friend_name_keys;

    static RelationContext collect(std::span<OpenChannel const>, std::span<SocialEntry const> friends);

    bool shares_clan_tag(ChannelMember const&) const;
    bool is_friend(ChannelMember const&) const;
    RelationRank rank_of(ChannelMember const&) const;
    RosterGroup group_of(ChannelMember const&) const;
    /// Adds the number to the name of a member who has the same name as a friend but is another person.
    void distinguish_from_friends(ChannelMember&) const;

    bool operator==(RelationContext const&) const = default;
};

/// A row of the roster: a member, or a heading whose `section` is a `RosterGroup`.
using RosterListItem = Roster<ChannelMember>::Row;

/// Returns the members that match the conversation's filter, ranked and sorted. Members of several groups are listed
/// under headings.
std::vector<RosterListItem> build_roster_sections(OpenChannel const&, RelationContext const&);

} // namespace app
