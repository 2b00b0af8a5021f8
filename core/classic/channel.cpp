/*
 * Runs requests and replies over one WebSocket whose payloads pass through a scrambler. Sending a
 * request registers its token in `awaited_`. Every frame is then read through `take_in_frame`,
 * which either files a reply under its token or queues a request of the server and acknowledges it
 * at once. `call` chains sending, waiting and cleaning up, while replies to other outstanding
 * requests stay in the map for their own `take_reply`.
 */
#include "core/classic/channel.h"

#include "core/classic/scrambler.h"
#include "core/trace.h"
#include "core/wire/connect.h"
#include "system/trace.h"

#include <limits>

namespace classic {
namespace {

// The error of an overdue wait. `call` recognises it by its kind and rewords it in the Bgs
// dialect.
CoreError no_reply_error()
{
    return Error{Error::Kind::TimedOut, "timed out waiting for a Battle.net RPC response"};
}

CoreResult<std::uint32_t> scrambler_salt(ServiceProfile const& profile)
{
    auto const salt = TRY(profile.number(service_field::scrambler_salt));
    if (!std::in_range<std::uint32_t>(salt))
        return fail(CoreError::Transport, "\"{}\" in the service profile has more than 32 bits",
                    service_field::scrambler_salt.name);
    return static_cast<std::uint32_t>(salt);
}

} // namespace

CoreResult<ClassicChannel> ClassicChannel::open(ClassicGame const& game, ClassicHandoff const& handoff,
                                                ServiceProfile const& profile, Duration timeout, Clock const& clock,
                                                Random& random)
{
    auto const salt = TRY(scrambler_salt(profile));
    wire::ConnectOptions options{
        .path = handoff.path, .policy = wire::Policy::ClassicEdge, .clock = clock, .random = random};
    options.trust_roots = TRY(profile.trust_roots());

    auto stream = TRY(wire::connect_websocket(handoff.host, handoff.port, timeout, options));
    // The key derives from this connection's WebSocket key, so it can't be computed before
    // connecting. The transform must be in place before the first frame is sent or read.
    auto const key = TRY(scramble_key_from_websocket_key(stream.key(), program_code(game.product), salt));
    stream.set_payload_transform(std::make_unique<Scrambler>(key));
    return ClassicChannel(std::move(stream), game);
}

CoreResult<ClassicFrame> ClassicChannel::call(Method method, ByteView body, Duration timeout,
                                              std::optional<Bytes> request_tag)
{
    auto const token = TRY(send_request(method, body, request_tag));
    auto reply = await_reply(token, timeout, std::move(request_tag));
    // After a timeout this forgets the token, so that a late reply finds no entry and is dropped.
    // After a success the entry is already gone.
    give_up(token);
    if (!reply && reply.error().is_timeout() && game_->dialect == Dialect::Bgs)
        return fail(game_->wire_error("classic response timed out", {Error::Kind::TimedOut}));
    return reply;
}

CoreResult<std::uint32_t> ClassicChannel::send_request(Method method, ByteView body, std::optional<Bytes> request_tag)
{
    // In Bgs the last token, 4294967295, is itself never sent, and the counter stays there, so
    // later requests fail too.
    if (next_token == std::numeric_limits<std::uint32_t>::max() && game_->dialect == Dialect::Bgs)
        return fail(game_->wire_error("classic request token exhausted"));
    auto header = ClassicHeader::request(method, next_token++);
    header.request_tag = std::move(request_tag);
    trace_message("->", header, body.size());
    TRY(send_frame(header, body));
    // Registered only after sending, so a failed send leaves no entry. No reply can be missed,
    // because reading happens in later calls.
    awaited_.insert_or_assign(header.token, Awaited{method, std::nullopt});
    return header.token;
}

std::optional<ClassicFrame> ClassicChannel::take_reply(std::uint32_t token)
{
    auto const found = awaited_.find(token);
    if (found == awaited_.end() || !found->second.reply)
        return std::nullopt;
    // Removes the entry with its reply, so a second call with the same token returns nothing.
    return std::move(awaited_.extract(found).mapped().reply);
}

CoreResult<> ClassicChannel::await_frame(Instant deadline)
{
    wire::Wait wait{deadline, no_reply_error};
    std::optional<Bytes> no_tag;
    return take_in_frame(wait, no_tag);
}

CoreResult<> ClassicChannel::listen(Instant deadline, net::Waker const& waker)
{
    auto wait = stream_.begin_idle_wait(deadline, waker);
    std::optional<Bytes> no_tag;
    return take_in_frame(wait, no_tag);
}

CoreResult<ClassicFrame> ClassicChannel::await_reply(std::uint32_t token, Duration timeout,
                                                     std::optional<Bytes> request_tag)
{
    // One wait serves the whole loop, so frames other than the reply don't extend the timeout.
    auto wait = stream_.begin_wait(timeout);
    wait.overdue = no_reply_error;
    while (true) {
        TRY(take_in_frame(wait, request_tag));
        if (auto reply = take_reply(token))
            return *std::move(reply);
    }
}

CoreResult<> ClassicChannel::take_in_frame(wire::Wait& wait, std::optional<Bytes>& tag_to_repeat)
{
    auto frame = TRY(read_frame(wait));
    if (frame.header.answers_a_request()) {
        auto const found = awaited_.find(frame.header.token);
        // A reply with an unknown token or another method than its request is ignored without an
        // error, and the caller reads on.
        if (found != awaited_.end() && found->second.method == frame.header.method)
            found->second.reply = std::move(frame);
        return {};
    }
    // Queued before the acknowledgement, so the request is kept even if sending that fails.
    pending_requests.push_back({frame.header.method, std::move(frame.body)});
    auto acknowledgement = frame.header.reply();
    // The exchange empties the caller's tag, so later acknowledgements in the same call go without
    // one.
    acknowledgement.request_tag = std::exchange(tag_to_repeat, std::nullopt);
    return send_frame(acknowledgement, {});
}

CoreResult<ClassicFrame> ClassicChannel::read_frame(wire::Wait& wait)
{
    auto message = TRY(stream_.recv_binary(wait));
    auto frame = ClassicFrame::decode(message);
    // Wiped even if decoding failed, since any body may hold a secret. The frame has its own copy.
    wipe(message);
    if (frame)
        trace_message("<-", frame->header, frame->body.size());
    return frame;
}

CoreResult<> ClassicChannel::send_frame(ClassicHeader const& header, ByteView body)
{
    auto const frame = TRY(ClassicFrame::encode(header, body));
    return stream_.send_binary(frame);
}

void ClassicChannel::trace_message(std::string_view direction, ClassicHeader const& header, std::size_t body_size) const
{
    if (trace::trace_enabled())
        trace_to_console(fmt::format("[{}] {} {} token={} response={} body={}", program_code(game_->product), direction,
                                     name_of(header.method, game_->own_methods), header.token,
                                     header.answers_a_request(), body_size));
}

} // namespace classic
