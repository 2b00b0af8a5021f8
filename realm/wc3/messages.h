#pragma once
#include "core/games/wc3/message.h"
#include "realm/wc3/people.h"

#include <span>

/// The messages that the Warcraft III service sends.
namespace realm::wc3_message {

using Players = std::span<Wc3Player* const>;
using wc3::Message;

Message auth_session_reply(ByteView session_key, std::size_t players_online);
Message toons(Wc3Player const&);

Message channel_added(Wc3Channel const&);
/// For a member who joins or leaves.
Message member_change(Wc3Channel const&, Wc3Player const&);
Message presence(Wc3Player const&);
Message presence_batch(Players);
/// The message has no field for the speaker, so the text begins with the speaker's name.
Message line(Wc3Channel const&, Wc3Player const& speaker, std::string_view text);
Message whisper(Wc3Player const& peer, std::string_view text);

/// Adds or updates players who are friends, and removes the others from the client's friends list.
Message friend_updates(Players);
Message my_clan(Wc3Clan const&);
Message clan_members(Wc3Clan const&, Players);

} // namespace realm::wc3_message
