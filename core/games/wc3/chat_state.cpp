/*
 * Routes each notification to the part of the chat state that it concerns. Handlers with something
 * to tell the user append to the shared list of activities, which the owner of the state has to
 * empty. The others change only their own part, and a new cookie waits in the state until somebody
 * stores it. A handler's error is passed on to the caller, while a method that matches nothing
 * counts as success.
 */
#include "core/games/wc3/chat_state.h"

#include "core/games/wc3/fields.h"
#include "core/games/wc3/game.h"
#include "core/games/wc3/offline_cookie.h"

#include <algorithm>

namespace wc3 {
namespace {

CoreResult<> take_cookie(ChatState& state, ByteView body)
{
    auto const cookie = proto::find_bytes_field(body, 1).value_or(ByteView());
    // A refused cookie leaves an earlier pending one in place; an accepted one replaces it.
    if (cookie.empty() || cookie.size() > longest_cookie)
        return wire_fault("CookieUpdate has an invalid cookie");
    state.pending_cookie = SecretBytes::copy_of(cookie);
    return {};
}

// Reads through whisper_peers, which remembers names: an echo may come without one and then shows
// the last name known for that account.
CoreResult<> take_whisper(ChatState& state, ByteView body, WhisperKind kind)
{
    auto whisper = TRY(state.whisper_peers.read_whisper(body, kind));
    state.activities.push_back({std::move(whisper)});
    return {};
}

} // namespace

CoreResult<> ChatState::apply_notification(classic::Method called, ByteView body)
{
    // Also serves as the predicate for the search through clan_roster_signals below.
    auto const is = [called](classic::Method known) { return called == known; };

    if (is(method::channel_message))
        return channels.on_message(body, activities);
    if (is(method::channel_added))
        return channels.on_channel_added(body, activities);
    if (is(method::member_joined))
        return channels.on_member_joined(body, activities);
    if (is(method::member_left))
        return channels.on_member_left(body, activities);
    if (is(method::member_presence))
        return channels.on_presence(body);
    if (is(method::batch_update_member_presence))
        return channels.on_presence_batch(body);
    if (is(method::whisper_received))
        return take_whisper(*this, body, WhisperKind::Received);
    if (is(method::whisper_echo_received))
        return take_whisper(*this, body, WhisperKind::Echo);
    if (is(method::batch_friend_updated))
        return friends.on_batch_updated(body);
    if (is(method::cookie_update))
        return take_cookie(*this, body);

    // The remaining handlers can't fail.
    if (is(method::channel_removed))
        channels.on_channel_removed(body, activities);
    else if (is(method::subscribed))
        activities.push_back({Wc3Activity::Notice{"Channel service subscribed."}});
    else if (is(method::received_my_clan))
        clan.on_my_clan(body);
    else if (std::ranges::any_of(method::clan_roster_signals, is))
        clan.on_roster_changed();
    return {};
}

} // namespace wc3
