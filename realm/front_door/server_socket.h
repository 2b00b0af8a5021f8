#pragma once
#include "core/wire/frame_buffer.h"
#include "realm/front_door/script.h"

namespace realm {

/// The server's side of a WebSocket that carries binary messages.
class ServerSocket {
public:
    /// Reads the upgrade request and answers it. A client that asks for another sub-protocol is turned away.
    static CoreResult<ServerSocket> accept(net::Stream&, std::optional<std::string_view> sub_protocol,
                                           FrontDoorScript const& = {});

    /// The payload of the next binary frame, until the next read. A close is answered, and is an error.
    CoreResult<ByteView> read(Duration timeout);

    /// The message may wait for `flush`.
    CoreResult<> queue(ByteView message);
    CoreResult<> flush();

private:
    ServerSocket(net::Stream& stream, Framing framing) : stream_(stream), framing_(framing) {}

    CoreResult<> queue_frame(wire::frames::Opcode, ByteView payload);
    CoreResult<> queue_in_fragments(ByteView message);

    net::Stream& stream_;
    Framing framing_;
    wire::FrameBuffer inbound_;
    Bytes outbound_;
};

} // namespace realm
