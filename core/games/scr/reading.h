#pragma once
#include "core/games/scr/protocol.h"
#include "core/games/scr/records.h"

/// Converts messages of the service into records that are safe to show.
namespace scr {

/// Absent if the id needs more than 32 bits.
std::optional<std::uint32_t> narrow_id(std::optional<std::uint64_t>);

ScrMember read_member(message::ChannelMember const&);
/// The snapshot has no members. Absent if the channel has no valid id.
std::optional<ScrChannelSnapshot> read_channel(message::ChannelInfo const&);
ScrChatMessage read_chat_message(message::MessageReceived const&);
ScrFriendStatus read_friend_status(message::FriendInfo const&);
std::optional<ScrProfileAvatar> read_avatar(message::AvatarResponse const&);

} // namespace scr
