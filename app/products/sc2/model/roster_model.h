#pragma once

#include "app/chat/roster.h"
#include "app/products/sc2/model/channel_member.h"

#include <set>
#include <vector>

namespace app {

struct OpenChannel;
struct SocialEntry;

/// By what people's names are compared: in lower case, and without a clan prefix.
std::string name_key(std::string_view display_name);

using People = std::set<WhisperTarget>;

/// Who the user is, and who is close to the user.
struct RelationContext {
    People own, party, friends;
    std::set<std::string> own_clan_tags; ///< In lower case.
    std::set<std::string> friend_name_keys;

    static RelationContext collect(std::span<OpenChannel const>, std::span<SocialEntry const> friends);

    bool shares_clan_tag(ChannelMember const&) const;
    bool is_friend(ChannelMember const&) const;
    RelationRank rank_of(ChannelMember const&) const;
    RosterGroup group_of(ChannelMember const&) const;
    /// Whoever bears a friend's name without being that friend is shown with their number.
    void tell_from_friends(ChannelMember&) const;

    bool operator==(RelationContext const&) const = default;
};

/// One slot of the member list. A heading's section is a `RosterGroup`.
using RosterListItem = Roster<ChannelMember>::Row;

/// The members that pass the conversation's filter, ranked and in order, under headers if they are of several groups.
std::vector<RosterListItem> build_roster_sections(OpenChannel const&, RelationContext const&);

} // namespace app
