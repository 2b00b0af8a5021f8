#include "realm/front_door/server_socket.h"

#include "core/wire/upgrade.h"

namespace realm {
namespace {

constexpr auto io_timeout = 30s;

} // namespace

CoreResult<http::Incoming> ServerSocket::read_upgrade(net::Stream& stream)
{
    return TRY(http::read_request(stream, io_timeout));
}

CoreError ServerSocket::turn_away(net::Stream& stream, std::string_view status)
{
    http::Head const answer{fmt::format("HTTP/1.1 {}", status), {{"Content-Length", "0"}}};
    (void)stream.write(as_bytes(http::to_string(answer)), io_timeout);
    return {CoreError::Transport, fmt::format("the upgrade was answered with {}", status)};
}

CoreResult<ServerSocket> ServerSocket::accept(net::Stream& stream, http::Incoming const& upgrade,
                                              std::optional<std::string_view> sub_protocol,
                                              FrontDoorScript const& script, Opcode kind)
{
    auto const key = http::find_header(upgrade.headers, "Sec-WebSocket-Key");
    if (!key || http::find_header(upgrade.headers, "Sec-WebSocket-Protocol") != sub_protocol)
        return fail(turn_away(stream, "400 Bad Request"));

    http::Head answer{"HTTP/1.1 101 Switching Protocols",
                      {{"Upgrade", "websocket"},
                       {"Connection", "Upgrade"},
                       {"Sec-WebSocket-Accept", wire::accept_value_for(script.wrong_accept_key ? "" : *key)}}};
    if (auto const chosen = script.other_sub_protocol ? script.other_sub_protocol : sub_protocol)
        answer.headers.emplace_back("Sec-WebSocket-Protocol", *chosen);
    TRY(stream.write(as_bytes(http::to_string(answer)), io_timeout));
    return ServerSocket(stream, script.framing, kind);
}

CoreResult<ByteView> ServerSocket::read(Duration timeout, net::Waker const* waker)
{
    while (true) {
        auto const frame = TRY(inbound_.take_frame());
        if (!frame) {
            TRY(inbound_.fill_from(stream_, timeout, waker));
        } else if (!frame->masked) {
            return fail(CoreError::Transport, "the client sent a frame without a mask");
        } else if (frame->opcode == kind_ && frame->fin) {
            return frame->payload;
        } else if (frame->opcode != Opcode::Pong) {
            TRY(queue_frame(Opcode::Close, {}));
            TRY(flush());
            return fail(CoreError::Transport, "the websocket is closed");
        }
    }
}

CoreResult<> ServerSocket::queue(ByteView message)
{
    TRY(framing_ == Framing::Split ? queue_in_fragments(message) : queue_frame(kind_, message));
    return framing_ == Framing::Joined ? CoreResult<>() : flush();
}

CoreResult<> ServerSocket::flush()
{
    auto const step = framing_ == Framing::Split ? 1 : outbound_.size();
    for (std::size_t at = 0; at < outbound_.size(); at += step)
        TRY(stream_.write(ByteView(outbound_).subspan(at, step), io_timeout));
    outbound_.clear();
    return {};
}

CoreResult<> ServerSocket::queue_frame(Opcode opcode, ByteView payload)
{
    return wire::frames::encode_frame(outbound_, payload, opcode, std::nullopt);
}

CoreResult<> ServerSocket::queue_in_fragments(ByteView message)
{
    auto const half = message.size() / 2;
    auto const first_frame = outbound_.size();
    TRY(queue_frame(kind_, message.first(half)));
    outbound_[first_frame] = static_cast<std::uint8_t>(kind_); // Clears the FIN bit.
    TRY(queue_frame(Opcode::Ping, {}));
    return queue_frame(Opcode::Continuation, message.subspan(half));
}

} // namespace realm
