/*
 * Frames RPC messages for a WebSocket and splits them again. A frame is a big-endian 16-bit header
 * length, the encoded header and the body, so a body starts wherever the prefix says the header
 * ends. Sending and reading build on `frame_message` and `split_message` and pass the raw bytes to
 * the capture on the way.
 */
#include "core/bgs/message.h"

#include "core/capture/capture.h"

#include <algorithm>
#include <limits>

namespace bgs {
namespace {

using HeaderLength = std::uint16_t;
constexpr std::size_t prefix_size = sizeof(HeaderLength);

/// The end of the header as the length prefix claims it, possibly beyond the message.
std::size_t header_end(ByteView message)
{
    // With the prefix 00 0b the result is 2 + 11 = 13. The `min` keeps `first` in range for a
    // message under two bytes, which the capture of malformed messages may pass.
    return prefix_size + read_big_endian<HeaderLength>(message.first(std::min(prefix_size, message.size())));
}

} // namespace

CoreResult<SecretBuffer> frame_message(Header const& header, ByteView body)
{
    auto const encoded = proto::encode(header);
    // Without this check the cast below would wrap, and a header of 65,536 bytes would claim a
    // length of 0.
    if (encoded.size() > std::numeric_limits<HeaderLength>::max())
        return fail(CoreError::BgsWire, "RPC header exceeds the 16-bit frame prefix");
    SecretBuffer message;
    message.reserve(prefix_size + encoded.size() + body.size());
    append_big_endian(message, static_cast<HeaderLength>(encoded.size()));
    append(message, encoded);
    append(message, body);
    return message;
}

CoreResult<BgsMessage> split_message(ByteView message)
{
    if (message.size() < prefix_size)
        return fail(CoreError::BgsWire, "BGS websocket message has no header prefix");
    auto const end = header_end(message);
    // An empty header is refused too. This must come before the slicing below, which relies on
    // `end` lying within the message.
    if (end == prefix_size || end > message.size())
        return fail(CoreError::BgsWire, "BGS websocket header is truncated");

    auto header = TRY(proto::decode<Header>(message.first(end).subspan(prefix_size)));
    auto const body = message.subspan(end);
    // The header's own size field is optional, but if present it must match what follows the
    // header.
    if (header.size && *header.size != body.size())
        return fail(CoreError::BgsWire, "BGS websocket body length mismatch");
    return BgsMessage{std::move(header), secret_copy(body)};
}

CoreResult<> send_rpc_request(wire::WebSocketStream& stream, Header const& header, ByteView body)
{
    // A header too long to frame fails here and reaches neither the capture nor the stream.
    auto const message = TRY(frame_message(header, body));
    inspect::capture_bgs_message(inspect::Direction::Outgoing, header, body.size(), message);
    return stream.send_binary(message);
}

CoreResult<BgsMessage> read_bgs_message(wire::WebSocketStream& stream, wire::Wait& wait)
{
    auto [kind, payload] = TRY(stream.recv_payload(wait));
    if (kind == wire::WebSocketMessage::Kind::Text)
        return fail(CoreError::BgsWire, "BGS websocket received a text message");
    if (kind == wire::WebSocketMessage::Kind::Close)
        return fail(CoreError::Transport, "BGS websocket received a close frame");

    auto message = split_message(payload);
    if (message)
        inspect::capture_bgs_message(inspect::Direction::Incoming, message->header, message->body.size(), payload);
    else
        inspect::capture_malformed_bgs_message(payload, std::min(header_end(payload), payload.size()),
                                               message.error().to_string());
    // Comes last because the capture still reads the payload. The returned message has its own
    // copy of the body.
    wipe(payload);
    return message;
}

} // namespace bgs
