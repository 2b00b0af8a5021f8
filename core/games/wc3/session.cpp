#include "core/games/wc3/session.h"

#include "core/classic/text.h"
#include "core/games/wc3/fields.h"
#include "core/games/wc3/game.h"
#include "core/games/wc3/replies.h"
#include "core/safe_text.h"
#include "core/trace.h"
#include "system/strings.h"
#include "system/unicode.h"

namespace wc3 {
namespace {

/// Frames that arrive together are applied together, so that a changed roster is reported once. After this many,
/// commands get their turn.
constexpr int longest_burst = 256;

constexpr std::string_view not_joined = "WC3 chat channel is no longer joined";

/// Whether the identifier can be shown and typed as it is.
bool is_plain_text(std::string_view identifier)
{
    return !identifier.empty() && safe_text(identifier) == identifier;
}

void trace_callback(classic::ClassicInboundRequest const& request)
{
    auto const [service_id, method_id] = request.method;
    if (service_id == method::voraza_zovi || service_id == method::clan_service)
        trace::line_fmt("WC3 {} callback method=0x{:08X} bytes={}",
                        service_id == method::clan_service ? "Clan" : "Aurora", method_id, request.body.size());
}

} // namespace

CoreResult<Wc3ClassicSession> Wc3ClassicSession::start(classic::ClassicChannel channel, SessionProof const& proof,
                                                       Duration timeout, Random& random)
{
    Wc3ClassicSession session(std::move(channel), timeout);
    auto const tag = to_bytes(make_request_tag(random));
    auto const greeting = TRY(session.channel_.call(method::auth_session, auth_session_request(proof), timeout, tag));
    TRY(check_auth_session_reply(greeting.body, proof.session_key));

    auto const toons = TRY(session.call(method::get_toons, {}));
    TRY(check_get_toons(toons));
    auto const consent = TRY(session.call(method::set_game_version, Message().text(1, game.client_version)));
    TRY(expect_empty_body(consent, "SetGameVersion"));
    auto const list = TRY(session.call(method::list_public_channels, {}));
    session.public_channels_ = TRY(read_public_channel_list(list));
    session.dispatch_notifications();
    return session;
}

CoreResult<> Wc3ClassicSession::enter_first_channel()
{
    load_clan();
    if (public_channels_.empty()) {
        state_.activities.push_back({Wc3Activity::Notice{"Battle.net advertised no public Warcraft III channels."}});
        return {};
    }
    auto const deadline = now() + timeout_;
    CoreResult<> joined;
    for (auto const& identifier : public_channels_) {
        joined = join_public_channel(identifier, deadline - now());
        if (joined || joined.error().is_closed() || joined.error().is_timeout())
            break;
    }
    TRY(std::move(joined));

    while (!state_.channels.roster_ready()) {
        auto heard = channel_.await_frame(deadline);
        if (!heard && heard.error().is_timeout())
            return fail(CoreError::ClassicWire, "WC3 joined a public channel but received no roster");
        TRY(std::move(heard));
        dispatch_notifications();
    }
    return {};
}

std::vector<std::string> Wc3ClassicSession::public_channel_names() const
{
    std::vector<std::string> names;
    for (auto const& identifier : public_channels_) {
        auto const name = as_text(identifier);
        names.push_back(is_plain_text(name) ? std::string(name) : fmt::format("Public Channel {}", names.size() + 1));
    }
    return names;
}

CoreResult<> Wc3ClassicSession::join_public_channel_named(std::string_view wanted)
{
    for (auto const& identifier : public_channels_) {
        auto const name = as_text(identifier);
        if (is_plain_text(name) && strings::equal_ignoring_ascii_case(name, unicode::trim(wanted)))
            return join_public_channel(identifier, timeout_);
    }
    return fail(fmt::format("Could not join {}: there is no such channel here.", unicode::trim(wanted)));
}

CoreResult<> Wc3ClassicSession::join_public_channel(ByteView identifier, Duration timeout)
{
    auto const reply = call(method::join_channel, Message().bytes(1, identifier), timeout);
    if (!reply && reply.error().is(CoreError::Server))
        return fail(fmt::format("Could not join {}: Battle.net did not let you in.", safe_text(as_text(identifier))));
    if (!reply)
        return fail(reply.error());
    auto const id = proto::find_bytes_field(*reply, 1).value_or(ByteView());
    if (id.empty())
        return wire_fault("JoinChannel returned no channel id");
    TRY(state_.channels.join(id, as_text(identifier)));
    dispatch_notifications();
    return {};
}

CoreResult<> Wc3ClassicSession::leave_channel(std::uint8_t slot)
{
    auto const* const channel = state_.channels.in_slot(slot);
    if (!channel)
        return wire_fault(not_joined);
    // By the time of the reply, the slot may be another channel's.
    auto const id = channel->id;
    auto const left = call(method::leave_channel, Message().bytes(1, id)).and_then([](SecretBuffer const& reply) {
        return expect_empty_body(reply, "LeaveChannel");
    });
    dispatch_notifications();
    if (left)
        state_.channels.leave(id, state_.activities);
    else
        state_.channels.stay(id, state_.activities);
    return left;
}

CoreResult<> Wc3ClassicSession::send_chat(std::uint8_t slot, std::string_view typed)
{
    auto const text = unicode::trim(typed);
    if (!classic::is_sendable(text))
        return fail(CoreError::ClassicWire, "chat message is empty, too long, or contains controls");
    auto const* const channel = state_.channels.in_slot(slot);
    if (!channel)
        return fail(CoreError::ClassicWire, std::string(not_joined));

    auto const reply =
        TRY(call(method::send_message, Message().bytes(1, channel->id).bytes(2, Message().text(1, text))));
    if (!TRY(is_receipt(reply)))
        return fail(CoreError::ClassicWire, "SendMessage returned an unexpected body");
    dispatch_notifications();
    return {};
}

CoreResult<> Wc3ClassicSession::send_whisper(std::uint64_t account_id, std::string_view typed)
{
    if (account_id == 0)
        return wire_fault("whisper account id must be positive");
    auto const text = unicode::trim(typed);
    if (!classic::is_sendable(text))
        return wire_fault("whisper message is empty, too long, or contains controls");

    auto const reply = TRY(call(method::send_whisper, Message().number(1, account_id).text(2, text)));
    if (!TRY(is_receipt(reply)))
        return wire_fault("SendWhisper returned an unexpected body");
    dispatch_notifications();
    return {};
}

CoreResult<> Wc3ClassicSession::pump(Instant deadline, net::Waker const& waker)
{
    if (channel_.pending_requests.empty() && !state_.clan.needs_members()) {
        auto heard = take_in_burst(deadline, waker);
        dispatch_notifications();
        return heard;
    }
    // Loading the clan may take long. It has a turn of its own, so that chat lines are reported first.
    dispatch_notifications();
    load_clan();
    return {};
}

CoreResult<> Wc3ClassicSession::take_in_burst(Instant deadline, net::Waker const& waker)
{
    TRY(channel_.listen(deadline, waker));
    for (int count = 1; count < longest_burst && channel_.stream().has_buffered_bytes(); ++count) {
        auto heard = channel_.listen(now(), waker);
        if (!heard)
            return heard.error().is_timeout() ? CoreResult<>() : heard;
    }
    return {};
}

CoreResult<SecretBuffer> Wc3ClassicSession::call(classic::NamedMethod const& called, ByteView body, Duration timeout)
{
    auto reply = channel_.call(called, body, timeout);
    if (!reply) {
        dispatch_notifications();
        return fail(std::move(reply).error());
    }
    if (auto const status = reply->header.status.value_or(0); status != 0)
        return fail(CoreError::Server, "WC3: {} failed with status {}", called.name, status);
    return std::move(reply->body);
}

void Wc3ClassicSession::dispatch_notifications()
{
    for (auto const& request : std::exchange(channel_.pending_requests, {})) {
        trace_callback(request);
        if (auto const applied = state_.apply_notification(request.method, request.body); !applied)
            trace::line_fmt("[W3] ignored {}: {}", classic::name_of(request.method, game.own_methods),
                            applied.error().to_string());
    }
}

void Wc3ClassicSession::load_clan()
{
    if (!state_.clan.needs_members())
        return;
    auto const reply = call(method::get_clan_members, state_.clan.ask_for_members());
    state_.clan.on_members(reply.map([](SecretBuffer const& body) { return ByteView(body); }));
    dispatch_notifications();
}

} // namespace wc3
