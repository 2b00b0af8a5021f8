#include "core/wire/websocket.h"

#include "system/unicode.h"

namespace wire {
namespace {

using frames::DecodedFrame;
using frames::Opcode;
using Kind = WebSocketMessage::Kind;

constexpr std::size_t close_status_size = 2;
constexpr std::uint16_t protocol_error_status = 1002;
constexpr std::uint16_t invalid_text_status = 1007;

/// An idle wait ends after this many pings, since its waker is checked only while the socket is empty.
constexpr int most_pings_while_idle = 64;

tl::unexpected<CoreError> closed_by_peer()
{
    return fail(CoreError(CoreError::Transport, "websocket received a close frame", net::end_of_stream()));
}

/// Whether RFC 6455 allows this status in a close frame.
bool may_be_sent(std::uint16_t close_status)
{
    return (close_status >= 1000 && close_status <= 1003) || (close_status >= 1007 && close_status <= 1014) ||
           (close_status >= 3000 && close_status <= 4999);
}

/// The status and the reason for rejecting a close frame's payload.
struct CloseRefusal {
    std::uint16_t status;
    std::string reason;
};

std::optional<CloseRefusal> refusal_of_close(ByteView payload)
{
    if (payload.empty())
        return std::nullopt;
    if (payload.size() < close_status_size)
        return CloseRefusal{protocol_error_status, "a close frame has half a status"};
    if (auto const status = read_big_endian<std::uint16_t>(payload.first(close_status_size)); !may_be_sent(status))
        return CloseRefusal{protocol_error_status, fmt::format("a close frame has the illegal status {}", status)};
    if (!unicode::is_valid(as_text(payload.subspan(close_status_size))))
        return CloseRefusal{invalid_text_status, "the reason of a close frame is not valid UTF-8"};
    return std::nullopt;
}

Opcode opcode_of(Kind kind)
{
    constexpr Opcode opcodes[] = {Opcode::Text, Opcode::Binary, Opcode::Ping, Opcode::Pong, Opcode::Close};
    return opcodes[static_cast<std::size_t>(kind)];
}

WebSocketMessage message_of(Kind kind, DecodedFrame const& frame)
{
    return {kind, to_bytes(frame.payload)};
}

CoreResult<std::optional<WebSocketMessage>> whole_message(Kind kind, ByteView payload)
{
    if (kind == Kind::Text && !unicode::is_valid(as_text(payload)))
        return fail(CoreError::WebSocket, "text message is not valid UTF-8");
    return WebSocketMessage{kind, to_bytes(payload)};
}

} // namespace

CoreError held_open_error()
{
    return {CoreError::Transport, "Battle.net held the connection open without answering"};
}

WebSocketStream::WebSocketStream(Upgraded upgraded, Policy policy, Duration timeout, Clock const& clock, Random& random)
    : stream_(std::move(upgraded.stream)), key_(std::move(upgraded.key)), policy_(policy), timeout_(timeout),
      clock_(&clock), random_(&random), inbound_(upgraded.early)
{}

CoreResult<> WebSocketStream::send_message(WebSocketMessage const& message)
{
    if (policy_ == Policy::ClassicEdge && message.kind == Kind::Ping)
        return fail(CoreError::BgsWire, "the classic channel cannot send Ping({})", to_hex(message.payload));
    if (policy_ == Policy::ClassicEdge && message.kind == Kind::Close)
        return send_close();
    return send_frame(opcode_of(message.kind), message.payload);
}

CoreResult<> WebSocketStream::send_binary(ByteView payload)
{
    if (transform_)
        return send_frame(Opcode::Binary, transform_->encode(payload));
    return send_frame(Opcode::Binary, payload);
}

CoreResult<> WebSocketStream::send_close()
{
    return send_frame(Opcode::Close, {});
}

CoreResult<> WebSocketStream::send_frame(Opcode opcode, ByteView payload)
{
    if (close_sent_ && policy_ == Policy::FrontDoor)
        return fail(CoreError::WebSocket, "the websocket is already closed");
    TRY(frames::encode_frame(outbound_, payload, opcode, masking_key_for(opcode)));
    close_sent_ = opcode == Opcode::Close;

    auto const written = stream_->write(outbound_, timeout_);
    wipe(outbound_.data(), outbound_.size());
    outbound_.clear();
    if (!written)
        return fail(socket_error(written.error()));
    return {};
}

frames::MaskingKey WebSocketStream::masking_key_for(Opcode opcode)
{
    if (policy_ == Policy::ClassicEdge && (opcode == Opcode::Text || opcode == Opcode::Binary))
        return 0;
    if (masking_key_bytes_left_ == 0) {
        random_->fill(masking_keys_);
        masking_key_bytes_left_ = masking_keys_.size();
    }
    masking_key_bytes_left_ -= sizeof(frames::MaskingKey);
    return read_little_endian<frames::MaskingKey>(
        ByteView(masking_keys_).subspan(masking_key_bytes_left_, sizeof(frames::MaskingKey)));
}

CoreResult<WebSocketMessage> WebSocketStream::read_websocket_frame(Wait& wait)
{
    if (close_received_)
        return closed_by_peer();
    while (true) {
        auto const frame = TRY(next_frame(wait));
        close_received_ = frame.opcode == Opcode::Close;
        if (!wait.overdue && !wait.waker)
            wait.overdue = held_open_error;
        auto message = TRY(policy_ == Policy::FrontDoor ? accept_at_front_door(frame) : accept_at_classic_edge(frame));
        if (message)
            return *std::move(message);
    }
}

CoreResult<WebSocketMessage> WebSocketStream::recv_payload(Wait& wait)
{
    auto message = TRY(skip_pings(wait));
    if (transform_ && message.kind == Kind::Binary)
        message.payload = transform_->decode(message.payload);
    return message;
}

CoreResult<Bytes> WebSocketStream::recv_binary()
{
    auto wait = begin_wait();
    return recv_binary(wait);
}

CoreResult<Bytes> WebSocketStream::recv_binary(Wait& wait)
{
    auto message = TRY(recv_payload(wait));
    if (message.kind == Kind::Close)
        return closed_by_peer();
    if (message.kind == Kind::Text)
        return fail(CoreError::BgsWire, "websocket received a text message");
    return std::move(message.payload);
}

CoreResult<std::string> WebSocketStream::recv_text()
{
    auto wait = begin_wait();
    return recv_text(wait);
}

CoreResult<std::string> WebSocketStream::recv_text(Wait& wait)
{
    auto message = TRY(skip_pings(wait));
    if (message.kind == Kind::Close)
        return closed_by_peer();
    if (message.kind == Kind::Binary && !unicode::is_valid(as_text(message.payload)))
        return fail(CoreError::BgsWire, "websocket binary message is not valid UTF-8");
    std::string text(as_text(message.payload));
    wipe(message.payload);
    return text;
}

CoreResult<WebSocketMessage> WebSocketStream::skip_pings(Wait& wait)
{
    for (int pings = 0; pings < most_pings_while_idle; pings += wait.waker != nullptr) {
        auto message = TRY(read_websocket_frame(wait));
        if (message.kind != Kind::Ping && message.kind != Kind::Pong)
            return message;
    }
    return fail(Error::Kind::TimedOut, "nothing but pings came");
}

CoreResult<DecodedFrame> WebSocketStream::next_frame(Wait const& wait)
{
    if (clock_->now() >= wait.deadline && wait.overdue)
        return fail(wait.overdue());
    for (bool has_read = false;; has_read = true) {
        if (auto const frame = TRY(inbound_.take_frame()))
            return *frame;
        // A frame that arrives byte by byte must not extend the timeout.
        auto const time_left = wait.deadline - clock_->now();
        if (time_left < 0s && has_read && wait.waker)
            return fail(Error::Kind::TimedOut, "no whole frame came in time");
        if (time_left < 0s && has_read)
            return fail(wait.overdue ? wait.overdue() : held_open_error());
        auto const filled = inbound_.fill_from(*stream_, std::max<Duration>(time_left, 0s), wait.waker);
        if (!filled)
            return fail(filled.error().is_timeout() && wait.overdue ? wait.overdue() : socket_error(filled.error()));
    }
}

WebSocketStream::MaybeMessage WebSocketStream::accept_at_front_door(DecodedFrame const& frame)
{
    if (frame.masked)
        return fail(CoreError::WebSocket, "the server sent a masked frame");
    switch (frame.opcode) {
    case Opcode::Text:
    case Opcode::Binary:
    case Opcode::Continuation: return join_fragment(frame);
    case Opcode::Ping:
        if (!close_sent_)
            TRY(send_frame(Opcode::Pong, frame.payload));
        return message_of(Kind::Ping, frame);
    case Opcode::Pong: return message_of(Kind::Pong, frame);
    case Opcode::Close: TRY(answer_close(frame.payload)); return message_of(Kind::Close, frame);
    }
    return fail(CoreError::WebSocket, "unexpected frame opcode {}", int(frame.opcode));
}

WebSocketStream::MaybeMessage WebSocketStream::accept_at_classic_edge(DecodedFrame const& frame)
{
    switch (frame.opcode) {
    case Opcode::Text:
        if (!unicode::is_valid(as_text(frame.payload)))
            return fail(CoreError::BgsWire, "text frame is not valid UTF-8");
        return message_of(Kind::Text, frame);
    case Opcode::Binary: return message_of(Kind::Binary, frame);
    case Opcode::Ping: TRY(send_frame(Opcode::Pong, frame.payload)); [[fallthrough]];
    case Opcode::Pong: return message_of(Kind::Pong, frame);
    case Opcode::Close: return WebSocketMessage{Kind::Close};
    default: return fail(CoreError::BgsWire, "unexpected frame opcode {}", int(frame.opcode));
    }
}

WebSocketStream::MaybeMessage WebSocketStream::join_fragment(DecodedFrame const& frame)
{
    if (frame.opcode != Opcode::Continuation) {
        if (unfinished_)
            return fail(CoreError::WebSocket, "a message began inside another");
        auto const kind = frame.opcode == Opcode::Text ? Kind::Text : Kind::Binary;
        if (frame.fin)
            return whole_message(kind, frame.payload);
        unfinished_ = Unfinished{kind};
    }

    if (!unfinished_)
        return fail(CoreError::WebSocket, "a continuation frame has nothing to continue");
    if (unfinished_->payload.size() + frame.payload.size() > frames::payload_limit)
        return fail(CoreError::WebSocket, "message exceeds the limit of {} bytes", frames::payload_limit);
    append(unfinished_->payload, frame.payload);
    if (!frame.fin)
        return std::nullopt;

    auto const finished = std::exchange(unfinished_, std::nullopt);
    return whole_message(finished->kind, finished->payload);
}

CoreResult<> WebSocketStream::answer_close(ByteView payload)
{
    auto const refusal = refusal_of_close(payload);
    Bytes status;
    if (refusal)
        append_big_endian(status, refusal->status);
    else
        append(status, payload.first(payload.empty() ? 0 : close_status_size));

    // Ignore a failure: the peer may disconnect without waiting for the answer.
    if (!close_sent_)
        (void)send_frame(Opcode::Close, status);
    if (refusal)
        return fail(CoreError::WebSocket, refusal->reason);
    return {};
}

CoreError WebSocketStream::socket_error(Error error) const
{
    if (policy_ == Policy::FrontDoor)
        return {CoreError::WebSocket, "websocket connection failed: " + error.text, error};
    if (net::is_end_of_stream(error))
        return {CoreError::Transport, "server closed the connection", error};
    return error;
}

} // namespace wire
