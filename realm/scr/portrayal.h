#pragma once
#include "core/games/scr/protocol.h"
#include "realm/scr/people.h"

// Converts Remastered's players and channels to messages for clients.

namespace realm {

scr::message::ChannelMember member_of(ScrPlayer const&);
scr::message::FriendUpdate friend_update_of(ScrPlayer const&);
scr::message::ChannelInfo listing_of(ScrRoom const&);
scr::message::ChannelEntered entrance_to(ScrRoom const&);

} // namespace realm
