/*
 * Handles the requests of one connection, from its sign-in to its end. `answer` passes a frame to
 * `dispatch`, which demands a sign-in first and then looks the method up in a table. The chosen
 * procedure decodes the body, checks it, acts on the stage and returns the reply's body, while a
 * failure becomes a refusal with its reason. Where residents are lively, procedures also report to
 * `life_` what the visitor did, after the stage has acted. The connection is admitted as long as
 * the player's `link` is its own, and a later sign-in by the same account takes that away.
 */
#include "realm/scr/visit.h"

#include "core/classic/text.h"
#include "realm/scr/portrayal.h"
#include "system/strings.h"
#include "system/unicode.h"

namespace realm {
namespace {

using namespace scr::message;
using scr::ScrChatKind;
namespace method = scr::method;

constexpr std::uint64_t refused_status = 1;
constexpr auto not_logged_on = "That user is not logged on.";

tl::unexpected<CoreError> refuse(std::string reason)
{
    return fail(CoreError::Server, std::move(reason));
}

CoreResult<> check_text(std::string_view text)
{
    return classic::is_sendable(text) ? CoreResult<>() : refuse("That text can't be sent.");
}

// Accepts null, so the result of a lookup can be passed directly.
bool is_online(ScrPlayer const* player)
{
    return player && player->mood != Mood::Offline;
}

/// Returns the first word and the rest of the text.
std::pair<std::string_view, std::string_view> split_first_word(std::string_view text)
{
    text = unicode::trim(text);
    // Without a space, `find` returns the largest possible value, which is cut down to the length:
    // "/away" gives "/away" and an empty rest. "/w Kestrel hi" gives "/w" and "Kestrel hi".
    auto const end = std::min(text.find(' '), text.size());
    return {text.substr(0, end), unicode::trim(text.substr(end))};
}

} // namespace

void ScrVisit::answer(classic::ClassicFrame const& request)
{
    if (auto const body = dispatch(request.header.method, request.body))
        link_.reply(request.header, *body);
    else
        link_.reply(request.header, proto::encode(Refusal{body.error().detail()}), refused_status);
}

void ScrVisit::end()
{
    // A connection that never signed in, or that a later one has replaced, must not take the
    // player offline. This also makes a second call harmless, as when the link closes after
    // `disconnect`.
    if (!is_admitted())
        return;
    // The link is cleared before the mood changes, so none of the resulting messages goes to the
    // departing client.
    player_->link = nullptr;
    stage_.set_mood(*player_, Mood::Offline);
}

ScrVisit::Answer ScrVisit::dispatch(classic::Method called, ByteView body)
{
    static constexpr std::pair<classic::Method const*, Answer (ScrVisit::*)(ByteView)> procedures[] = {
        {&method::ping, &ScrVisit::ping},
        {&method::connect, &ScrVisit::connect},
        {&method::disconnect, &ScrVisit::disconnect},
        {&method::join_channel, &ScrVisit::join_channel},
        {&method::send_message, &ScrVisit::send_message},
        {&method::send_command, &ScrVisit::send_command},
        {&method::send_whisper, &ScrVisit::whisper_by_name},
        {&classic::method::send_whisper, &ScrVisit::whisper_by_account},
        {&method::get_profile_avatar, &ScrVisit::get_profile_avatar},
    };
    // This is the one method open to a connection without a player. After a successful sign-in it
    // is no longer accepted here, and it isn't in the table, so a second attempt is refused.
    if (!player_ && called == classic::method::auth_session)
        return auth_session(body);
    // This covers connections that haven't signed in as well as those that were replaced or have
    // disconnected. The procedures below can therefore use `player_` without a check.
    if (!is_admitted())
        return refuse("You are not signed in.");
    for (auto const& [known, serve] : procedures) {
        if (*known == called)
            return (this->*serve)(body);
    }
    return refuse("There is no such method.");
}

// Coming and going

ScrVisit::Answer ScrVisit::auth_session(ByteView body)
{
    auto const request = TRY(proto::decode<AuthSessionRequest>(body));
    auto const admission = admissions_.redeem(scr::game.product, request.ticket);
    // The ticket must be redeemed for this product, and the client must also name the matching
    // program.
    if (!admission || request.program != scr::game.title_id)
        return refuse("The front door has not issued this ticket.");

    account_ = admission->account;
    player_ = &stage_.player_of(account_);
    // The new link is in place before the old one is cut. The earlier visit is then no longer
    // admitted, and its `end` leaves the player alone.
    if (auto const* const earlier = std::exchange(player_->link, &link_))
        earlier->cut();
    // The player may still be in a channel from the earlier connection. The new client hasn't
    // joined any, so it starts outside.
    stage_.leave(*player_);
    stage_.set_mood(*player_, Mood::Available);
    return proto::encode(AuthSessionResponse{account_.id, account_.region, account_.battle_tag});
}

ScrVisit::Answer ScrVisit::connect(ByteView)
{
    BatchFriendUpdated friends;
    for (auto const& player : stage_.players()) {
        if (player.is_friend)
            friends.update.push_back(friend_update_of(player));
    }
    // The friends go out as a notification of their own, ahead of the reply, which lists just the
    // public channel.
    stage_.tell(*player_, classic::method::batch_friend_updated, friends);
    if (life_)
        life_->on_arrival(account_);
    return proto::encode(ConnectResponse{{listing_of(stage_.public_channel())}});
}

ScrVisit::Answer ScrVisit::disconnect(ByteView)
{
    end();
    return {};
}

ScrVisit::Answer ScrVisit::join_channel(ByteView body)
{
    auto const request = TRY(proto::decode<JoinChannelRequest>(body));
    if (request.name)
        TRY(check_text(*request.name));
    // A name opens the channel if there is none, while an id must belong to an existing one. A
    // request with neither looks for id 0, which no channel has, as ids start at 9.
    auto* const room = request.name ? &stage_.channel(*request.name) : stage_.channel(request.id.value_or(0));
    if (!room)
        return refuse("That channel does not exist.");
    stage_.enter(*player_, *room);
    if (life_)
        life_->on_join(account_, room->name);
    // This is built after entering, so the list of members includes the player.
    return proto::encode(entrance_to(*room));
}

ScrVisit::Answer ScrVisit::get_profile_avatar(ByteView body)
{
    auto const* const player = stage_.find(TRY(proto::decode<AvatarRequest>(body)).name);
    // An unknown name gets an empty answer and not a refusal, just like a player without an
    // avatar.
    return proto::encode(AvatarResponse{player ? player->avatar_id : std::nullopt});
}

// Messages

ScrVisit::Answer ScrVisit::send_message(ByteView body)
{
    auto const line = TRY(proto::decode<Line>(body));
    TRY(check_text(line.text));
    // Besides comparing the ids, this makes sure that the player has a room, which `life_` needs
    // below.
    TRY(check_place(line));
    stage_.say(*player_, line.text);
    if (life_)
        life_->on_line(account_, player_->room->name, line.text);
    return {};
}

ScrVisit::Answer ScrVisit::whisper_by_name(ByteView body)
{
    auto const whisper = TRY(proto::decode<WhisperByName>(body));
    TRY(check_text(whisper.text));
    auto const* const to = stage_.find(whisper.name);
    if (!is_online(to))
        return refuse(not_logged_on);
    stage_.whisper_by_name(*player_, *to, whisper.text);
    if (life_)
        life_->on_whisper(account_, to->account_id, whisper.text);
    return {};
}

ScrVisit::Answer ScrVisit::whisper_by_account(ByteView body)
{
    auto const whisper = TRY(proto::decode<AccountWhisper>(body));
    TRY(check_text(whisper.text));
    auto const* const to = stage_.find(whisper.account_id.value_or(0));
    if (!is_online(to))
        return refuse(not_logged_on);
    stage_.whisper_by_account(*player_, *to, whisper.text);
    if (life_)
        life_->on_whisper(account_, to->account_id, whisper.text);
    return {};
}

// Slash commands

ScrVisit::Answer ScrVisit::send_command(ByteView body)
{
    auto const line = TRY(proto::decode<Line>(body));
    TRY(check_text(line.text));
    auto const [word, rest] = split_first_word(line.text);
    auto const command = strings::ascii_lower(word);
    // Commands ignore case, as the word was lowered above. A bare "/me" has no action to show and
    // falls through to the alert.
    if (command == "/away")
        toggle_mood(Mood::Away, "You are now marked as being away.", "You are no longer marked as being away.");
    else if (command == "/dnd")
        toggle_mood(Mood::Busy, "Do Not Disturb mode engaged.", "Do Not Disturb mode cancelled.");
    else if (command == "/me" && !rest.empty())
        return emote(line, std::string(rest));
    else if (command == "/w")
        whisper_by_command(rest);
    else
        stage_.announce(*player_, ScrChatKind::Alert, "That is not a valid command. Try /away, /dnd, /me or /w.");
    // Apart from "/me", a command reports its outcome in a message of its own, even when it fails,
    // and the reply stays empty.
    return {};
}

/// Refuses a line for another channel than the user's current one: the user may have been moved since writing it.
CoreResult<> ScrVisit::check_place(Line const& line) const
{
    return player_->room && line.id == player_->room->id ? CoreResult<>() : refuse("You are not in that channel.");
}

ScrVisit::Answer ScrVisit::emote(Line const& line, std::string const& action)
{
    TRY(check_place(line));
    stage_.emote(*player_, action);
    return {};
}

void ScrVisit::toggle_mood(Mood mood, std::string const& when_set, std::string const& when_ended)
{
    // This must be read before the mood is set. From Available, "/away" gives Away and a second
    // "/away" gives Available again, while "/dnd" in between switches to Busy.
    bool const ends = player_->mood == mood;
    stage_.set_mood(*player_, ends ? Mood::Available : mood);
    stage_.announce(*player_, ScrChatKind::Information, ends ? when_ended : when_set);
}

void ScrVisit::whisper_by_command(std::string_view name_and_text)
{
    auto const [name, rest] = split_first_word(name_and_text);
    std::string const text(rest);
    auto const* const to = stage_.find(name);
    // Missing text is reported ahead of an absent recipient. "/w Kestrel" asks what to say,
    // whether or not Kestrel is online.
    if (text.empty() || !is_online(to))
        return stage_.announce(*player_, ScrChatKind::Alert, text.empty() ? "What do you want to say?" : not_logged_on);

    stage_.whisper_by_name(*player_, *to, text);
    // The author sees the whisper under the recipient's name, and `outgoing` sets it apart from
    // one that the recipient sent.
    auto echo = line_of(ScrChatKind::Whisper, *to, text);
    echo.outgoing = true;
    stage_.tell(*player_, method::message_received, echo);
    if (life_)
        life_->on_whisper(account_, to->account_id, text);
}

} // namespace realm
