#pragma once
#include "core/games/scr/current_channel.h"
#include "core/games/scr/protocol.h"

#include <map>

namespace scr {

/// The chat state, built from the service's notifications.
class ScrSession {
public:
    /// An unknown notification is ignored. A malformed one fails and changes nothing.
    CoreResult<> apply(classic::Method, ByteView body);
    /// Returns false, and enters nothing, if the channel has no valid id.
    bool enter(message::ChannelInfo const&);

    /// Messages in order of arrival, until the session loop removes them.
    std::vector<ScrChatMessage> chat_messages;
    /// Messages that arrived before the user changed to the current channel.
    std::vector<ScrChatMessage> messages_before_channel;
    /// The number of alerts without a sender. The service reports refusals as such alerts.
    std::uint64_t objections = 0;
    /// By account id.
    std::map<std::uint64_t, ScrFriend> friends;
    /// Grows with every notification that changes `friends`.
    std::uint64_t friends_revision = 0;
    /// Channels that the service has listed or that the user has entered, without members.
    std::map<std::uint32_t, ScrChannelSnapshot> channels;
    CurrentChannel channel;

private:
    CoreResult<> on_channel_entered(ByteView);
    CoreResult<> on_channel_left(ByteView);
    CoreResult<> on_member_news(ByteView);
    CoreResult<> on_member_left(ByteView);
    CoreResult<> on_message(ByteView);
    CoreResult<> on_whisper(ByteView body) { return take_whisper(body, Direction::Incoming); }
    CoreResult<> on_whisper_echo(ByteView body) { return take_whisper(body, Direction::Outgoing); }
    CoreResult<> on_friends(ByteView);

    enum class Direction { Incoming, Outgoing };
    CoreResult<> take_whisper(ByteView, Direction);
    bool is_here(std::optional<std::uint64_t> channel_id) const;
    /// Returns whether `friends` changed.
    bool update_friend(message::FriendUpdate const&);
    std::string name_of_account(std::uint64_t) const;
    /// Returns the account id of the friend who has this name in the channel, now or at their last whisper.
    std::optional<std::uint32_t> friend_named(std::string_view);

    std::map<std::uint64_t, std::string> whisper_names_;
    /// Account ids by the friend's name in lower case.
    std::map<std::string, std::uint32_t> friends_who_whispered_;
};

} // namespace scr
