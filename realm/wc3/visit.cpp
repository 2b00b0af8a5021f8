/*
 * Serves the requests of one Warcraft III connection. Each request is looked up in a table and
 * handed to a method that reads its fields, acts on the stage and returns a reply body, or nothing
 * to refuse. Authentication comes first and brings the player onto the stage; the other procedures
 * rely on that player. When `life_` is set, it is told about arrivals, joins, lines and whispers,
 * so that residents can react.
 */
#include "realm/wc3/visit.h"

#include "core/classic/text.h"
#include "core/games/wc3/game.h"
#include "realm/wc3/messages.h"
#include "system/crypto.h"
#include "system/random.h"

namespace realm {
namespace {

namespace method = wc3::method;
using wc3::Message;

constexpr std::uint64_t refused_status = 3;

// A missing field reads as empty, so the procedures needn't treat it separately.
ByteView part(ByteView message, std::uint32_t number)
{
    return proto::find_bytes_field(message, number).value_or(ByteView());
}

std::string_view text_at(ByteView message, std::uint32_t number)
{
    return as_text(part(message, number));
}

/// Whether an AuthSession request repeats what the front door gave to the ticket's holder, and names a host.
bool proves(ByteView request, ClassicAdmission const& admission)
{
    // The key, the text in field 8 and the account id must all match the admission. An absent
    // account id is an empty optional, which equals no id.
    auto const session = part(request, 2);
    return crypto::equal_in_constant_time(part(session, 1), admission.session_key.view()) &&
           text_at(session, 8) == admission.ciid &&
           proto::find_varint_field(part(session, 6), 1) == admission.account.id && !part(request, 5).empty();
}

} // namespace

void Wc3Visit::answer(classic::ClassicFrame const& request)
{
    struct Procedure {
        classic::Method called;
        Answer (Wc3Visit::*serve)(ByteView body);
    };
    // `auth_session` must stay first, because the check below recognizes it by its position.
    static constexpr Procedure procedures[] = {
        {method::auth_session, &Wc3Visit::auth_session},
        {method::get_toons, &Wc3Visit::get_toons},
        {method::set_game_version, &Wc3Visit::set_game_version},
        {method::list_public_channels, &Wc3Visit::list_public_channels},
        {method::join_channel, &Wc3Visit::join_channel},
        {method::leave_channel, &Wc3Visit::leave_channel},
        {method::send_message, &Wc3Visit::send_message},
        {method::send_whisper, &Wc3Visit::send_whisper},
        {method::get_clan_members, &Wc3Visit::get_clan_members},
    };
    auto const* const procedure = std::ranges::find(procedures, request.header.method, &Procedure::called);
    // Authentication is accepted only while there is no player, and everything else only while the
    // visitor is present. An unknown method ends up at the end of the table and is refused.
    bool const is_in_turn = procedure == procedures ? !player_ : is_present();
    auto const reply =
        procedure != std::end(procedures) && is_in_turn ? (this->*procedure->serve)(request.body) : Answer();
    // An empty message still counts as success; only a missing answer gives the refused status.
    link_.reply(request.header, reply.value_or(Message()), reply ? 0 : refused_status);
}

void Wc3Visit::end()
{
    if (is_present())
        stage_.depart(*player_);
}

Wc3Visit::Answer Wc3Visit::auth_session(ByteView body)
{
    // The ticket is redeemed before the rest of the request is checked against the admission it
    // yields.
    auto const admission = admissions_.redeem(ProductKind::Warcraft3, part(body, 1));
    if (!admission || !proves(body, *admission))
        return std::nullopt;
    account_ = admission->account;
    // Sent before `arrive`, which sends the first notifications of its own.
    link_.notify(method::cookie_update, Message().bytes(1, secure_random().bytes<48>()));
    player_ = &stage_.arrive(account_, link_);
    if (life_)
        life_->on_arrival(account_);
    // Counted after the arrival, so the number includes the new visitor.
    return wc3_message::auth_session_reply(admission->session_key.view(),
                                           stage_.players_who(&Wc3Player::is_online).size());
}

Wc3Visit::Answer Wc3Visit::get_toons(ByteView)
{
    return wc3_message::toons(*player_);
}

Wc3Visit::Answer Wc3Visit::set_game_version(ByteView body)
{
    return text_at(body, 1) == wc3::game.client_version ? Answer(Message()) : std::nullopt;
}

Wc3Visit::Answer Wc3Visit::list_public_channels(ByteView)
{
    Message list;
    for (auto const& channel : stage_.channels())
        list.text(1, channel.name);
    return list;
}

Wc3Visit::Answer Wc3Visit::join_channel(ByteView body)
{
    auto* const channel = stage_.channel_named(text_at(body, 1));
    if (!channel)
        return std::nullopt;
    // Asked before `enter`, which makes the player a member. Joining again therefore isn't
    // reported, but it still succeeds and returns the id that later requests use.
    if (life_ && !channel->holds(*player_))
        life_->on_join(account_, channel->name);
    stage_.enter(*player_, *channel);
    return Message().text(1, channel->id);
}

Wc3Visit::Answer Wc3Visit::leave_channel(ByteView body)
{
    auto* const channel = stage_.channel_with_id(text_at(body, 1));
    if (!channel)
        return std::nullopt;
    // Leaving a channel that the player isn't in changes nothing and still succeeds; only an
    // unknown id is refused.
    stage_.leave(*player_, *channel);
    return Message();
}

Wc3Visit::Answer Wc3Visit::send_message(ByteView body)
{
    auto const* const channel = stage_.channel_with_id(text_at(body, 1));
    auto const text = text_at(part(body, 2), 1);
    // The stage would silently ignore a speaker from outside the channel; checking here lets the
    // client learn of the refusal.
    if (!channel || !channel->holds(*player_) || !classic::is_sendable(text))
        return std::nullopt;
    stage_.say(*player_, *channel, text);
    if (life_)
        life_->on_line(account_, channel->name, std::string(text));
    return Message();
}

Wc3Visit::Answer Wc3Visit::send_whisper(ByteView body)
{
    auto const* const to = stage_.find(proto::find_varint_field(body, 1).value_or(0));
    auto const text = text_at(body, 2);
    // The stage drops whispers to offline players without a word, so they are refused here, before
    // `life_` hears of them.
    if (!to || !to->is_online() || !classic::is_sendable(text))
        return std::nullopt;
    stage_.whisper(*player_, *to, text);
    if (life_)
        life_->on_whisper(account_, to->account_id, std::string(text));
    return Message();
}

Wc3Visit::Answer Wc3Visit::get_clan_members(ByteView)
{
    // Membership depends on the clan tag alone, so offline members are listed too.
    return wc3_message::clan_members(stage_.clan(), stage_.clan_members());
}

} // namespace realm
