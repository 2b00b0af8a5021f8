#pragma once
#include "core/wire/frame_buffer.h"
#include "realm/front_door/script.h"
#include "system/http/server.h"

namespace realm {

/// The server's side of a WebSocket that carries messages of one kind.
class ServerSocket {
public:
    using Opcode = wire::frames::Opcode;

    static CoreResult<http::Incoming> read_upgrade(net::Stream&);
    /// Answers the upgrade request. Refuses a client that asks for another sub-protocol.
    static CoreResult<ServerSocket> accept(net::Stream&, http::Incoming const& upgrade,
                                           std::optional<std::string_view> sub_protocol, FrontDoorScript const& = {},
                                           Opcode kind = Opcode::Binary);
    /// Answers the upgrade request with a status such as "404 Not Found", and returns the error that ends the
    /// connection.
    static CoreError turn_away(net::Stream&, std::string_view status);

    /// Returns the payload of the next message, valid until the next read. A close frame is answered and returned as an
    /// error.
    CoreResult<ByteView> read(Duration timeout, net::Waker const* = nullptr);

    /// With some framings, the message isn't written before `flush`.
    CoreResult<> queue(ByteView message);
    CoreResult<> flush();

private:
    ServerSocket(net::Stream& stream, Framing framing, Opcode kind) : stream_(stream), framing_(framing), kind_(kind) {}

    CoreResult<> queue_frame(Opcode, ByteView payload);
    CoreResult<> queue_in_fragments(ByteView message);

    net::Stream& stream_;
    Framing framing_;
    Opcode kind_;
    wire::FrameBuffer inbound_;
    Bytes outbound_;
};

} // namespace realm
