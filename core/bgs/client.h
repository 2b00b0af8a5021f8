#pragma once
#include "core/bgs/connection_messages.h"
#include "core/bgs/entity_id.h"
#include "core/bgs/message.h"
#include "product/product.h"

namespace bgs {

/// One RPC connection to the front door. It belongs to one thread, and reads only while a call waits.
class BgsClient {
public:
    BgsClient(wire::WebSocketStream stream, ProductKind product) : product(product), stream_(std::move(stream)) {}

    /// Must succeed before any other call.
    CoreResult<ConnectResponse> connect_and_bind();
    /// Fails, naming the call, unless `connect_and_bind` has succeeded.
    CoreResult<> require_established(std::string_view call) const;
    CoreResult<> close();

    /// Sends a request and waits for its successful response. `operation` is "Service.Call", for the errors' texts.
    CoreResult<SecretBuffer> call(Method, std::string_view operation, ByteView body);

    /// Sends a request and returns its token.
    CoreResult<std::uint32_t> send_request(Method, ByteView body);
    /// Returns the next message, answering the server's Echo requests until then.
    CoreResult<BgsMessage> answer_echo_while_waiting(wire::Wait);

    wire::WebSocketStream const& stream() const { return stream_; }

    ProductKind product;
    /// Chosen by the server during the sign-in.
    std::optional<EntityId> selected_game_account;
    /// How long the sign-in waits for each message.
    Duration response_timeout = 30s;
    std::uint32_t next_token = 1;

private:
    CoreResult<std::uint32_t> next_request_token();
    CoreResult<BgsMessage> await_rpc_response(std::uint32_t token, std::string_view operation);

    wire::WebSocketStream stream_;
    bool established_ = false;
};

} // namespace bgs
