/*
 * Builds the protocol's messages from the current state of players and rooms, without changing
 * either. An entrance is a room's listing with an entry added for each member, so it must be built
 * after any change that it should show.
 */
#include "realm/scr/portrayal.h"

namespace realm {

using namespace scr::message;

ChannelMember member_of(ScrPlayer const& player)
{
    ChannelMember member{
        player.name, player.room && player.room->channel_operator == &player, {{"battle_tag", player.battle_tag}}};
    // Away and Busy become a "presence" attribute, InGame becomes "game_info", and the other moods
    // add nothing.
    if (player.mood == Mood::Away || player.mood == Mood::Busy)
        member.attribute.push_back({"presence", player.mood == Mood::Away ? "away" : "dnd"});
    if (player.mood == Mood::InGame)
        member.attribute.push_back({"game_info", "Ladder 1v1"});
    return member;
}

FriendUpdate friend_update_of(ScrPlayer const& player)
{
    FriendInfo info{player.account_id, player.battle_tag, player.mood != Mood::Offline};
    if (player.mood == Mood::InGame)
        info.activity = FriendInfo::InGame;
    return {info};
}

ChannelInfo listing_of(ScrRoom const& room)
{
    return {.id = room.id, .name = room.name, .is_public = room.is_public};
}

ChannelEntered entrance_to(ScrRoom const& room)
{
    auto info = listing_of(room);
    for (auto const* const member : room.members)
        info.member.push_back(member_of(*member));
    return {std::move(info)};
}

} // namespace realm
