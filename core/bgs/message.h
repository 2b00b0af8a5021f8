#pragma once
#include "core/bgs/header.h"
#include "core/wire/websocket.h"

/// An RPC message is one binary WebSocket message: the header's length in two bytes, the header, the body.
namespace bgs {

struct BgsMessage {
    Header header;
    SecretBuffer body;
};

CoreResult<SecretBuffer> frame_message(Header const&, ByteView body);
CoreResult<BgsMessage> split_message(ByteView);

/// Both functions hand the message to the capture, even if it can't be sent or split.
CoreResult<> send_rpc_request(wire::WebSocketStream&, Header const&, ByteView body);
CoreResult<BgsMessage> read_bgs_message(wire::WebSocketStream&, wire::Wait&);

} // namespace bgs
