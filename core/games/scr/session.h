#pragma once
#include "core/games/scr/current_channel.h"
#include "core/games/scr/protocol.h"

#include <map>

namespace scr {

/// What the chat service has told so far.
class ScrSession {
public:
    /// An unknown notification is dropped. A malformed one fails, and changes nothing.
    CoreResult<> apply(classic::Method, ByteView body);
    /// Whether it has an id, without which it can't be entered.
    bool enter(message::ChannelInfo const&);

    /// In the order of their arrival, until somebody takes them.
    std::vector<ScrChatMessage> chat_messages;
    /// Those that came before the user entered the current channel from another.
    std::vector<ScrChatMessage> messages_before_channel;
    /// By account id.
    std::map<std::uint64_t, ScrFriend> friends;
    /// Grows with every notification that changes `friends`.
    std::uint64_t friends_revision = 0;
    /// Those that the service has listed or let the user into, without members.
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
    /// Whether that changed anything.
    bool update_friend(message::FriendUpdate const&);
    std::string name_of_account(std::uint64_t) const;
    /// Of the friend whom the channel shows under that name, now or when they last whispered.
    std::optional<std::uint32_t> friend_named(std::string_view);

    std::map<std::uint64_t, std::string> whisper_names_;
    /// By the name in lower case.
    std::map<std::string, std::uint32_t> friends_who_whispered_;
};

} // namespace scr
