#include "realm/front_door/server_socket.h"

#include "core/wire/upgrade.h"
#include "system/http/server.h"

namespace realm {
namespace {

using wire::frames::Opcode;

constexpr auto patience = 30s;

} // namespace

CoreResult<ServerSocket> ServerSocket::accept(net::Stream& stream, std::optional<std::string_view> sub_protocol,
                                              FrontDoorScript const& script)
{
    auto const request = TRY(http::read_request(stream, patience));
    auto const key = http::find_header(request.headers, "Sec-WebSocket-Key");
    if (!key || http::find_header(request.headers, "Sec-WebSocket-Protocol") != sub_protocol) {
        TRY(stream.write(as_bytes(http::to_string({"HTTP/1.1 400 Bad Request", {{"Content-Length", "0"}}})), patience));
        return fail(CoreError::Transport, "not an upgrade to the expected sub-protocol");
    }

    http::Head answer{"HTTP/1.1 101 Switching Protocols",
                      {{"Upgrade", "websocket"},
                       {"Connection", "Upgrade"},
                       {"Sec-WebSocket-Accept", wire::accept_value_for(script.wrong_accept_key ? "" : *key)}}};
    if (auto const chosen = script.other_sub_protocol ? script.other_sub_protocol : sub_protocol)
        answer.headers.emplace_back("Sec-WebSocket-Protocol", *chosen);
    TRY(stream.write(as_bytes(http::to_string(answer)), patience));
    return ServerSocket(stream, script.framing);
}

CoreResult<ByteView> ServerSocket::read(Duration timeout)
{
    while (true) {
        auto const frame = TRY(inbound_.take_frame());
        if (!frame) {
            TRY(inbound_.fill_from(stream_, timeout));
        } else if (!frame->masked) {
            return fail(CoreError::Transport, "the client sent a frame without a mask");
        } else if (frame->opcode == Opcode::Binary && frame->fin) {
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
    TRY(framing_ == Framing::Split ? queue_in_fragments(message) : queue_frame(Opcode::Binary, message));
    return framing_ == Framing::Joined ? CoreResult<>() : flush();
}

CoreResult<> ServerSocket::flush()
{
    auto const step = framing_ == Framing::Split ? 1 : outbound_.size();
    for (std::size_t at = 0; at < outbound_.size(); at += step)
        TRY(stream_.write(ByteView(outbound_).subspan(at, step), patience));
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
    TRY(queue_frame(Opcode::Binary, message.first(half)));
    outbound_[first_frame] = static_cast<std::uint8_t>(Opcode::Binary); // No longer final.
    TRY(queue_frame(Opcode::Ping, {}));
    return queue_frame(Opcode::Continuation, message.subspan(half));
}

} // namespace realm
