#pragma once
#include "core/games/scr/protocol.h"
#include "core/games/scr/records.h"

/// From what the service sent to what may be shown.
namespace scr {

/// Absent when it needs more than 32 bits.
std::optional<std::uint32_t> narrow_id(std::optional<std::uint64_t>);

ScrMember read_member(message::ChannelMember const&);
/// Without its members. Absent when it has no id.
std::optional<ScrChannelSnapshot> read_channel(message::ChannelInfo const&);
ScrChatMessage read_chat_message(message::MessageReceived const&);
ScrFriendStatus read_friend_status(message::FriendInfo const&);
std::optional<ScrProfileAvatar> read_avatar(message::AvatarResponse const&);

} // namespace scr
