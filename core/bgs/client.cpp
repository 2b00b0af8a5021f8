#include "core/bgs/client.h"

#include "core/bgs/status.h"

#include <limits>

namespace bgs {

CoreResult<ConnectResponse> BgsClient::connect_and_bind()
{
    constexpr std::string_view operation = "ConnectionService.Connect";
    constexpr std::uint32_t token = 0;
    TRY(send_rpc_request(stream_, Header::request(method::connect, token),
                         proto::encode(ConnectRequest{.use_bindless_rpc = true})));

    auto wait = stream_.begin_wait();
    auto const reply = TRY(read_bgs_message(stream_, wait));
    if (!reply.header.answers_a_request() || reply.header.token != token)
        return fail(CoreError::Server, "server did not answer {}", operation);
    TRY(rpc_status_check(reply.header, operation));

    auto response = TRY(proto::decode<ConnectResponse>(reply.body));
    established_ = true;
    return response;
}

CoreResult<> BgsClient::require_established(std::string_view call) const
{
    if (!established_)
        return fail(CoreError::Server, "establish must succeed before {}", call);
    return {};
}

CoreResult<> BgsClient::close()
{
    established_ = false;
    return stream_.send_close();
}

CoreResult<SecretBuffer> BgsClient::call(Method method, std::string_view operation, ByteView body)
{
    TRY(require_established(operation.substr(operation.find('.') + 1)));
    auto const token = TRY(send_request(method, body));
    return TRY(await_rpc_response(token, operation)).body;
}

CoreResult<std::uint32_t> BgsClient::send_request(Method method, ByteView body)
{
    auto const token = TRY(next_request_token());
    TRY(send_rpc_request(stream_, Header::request(method, token), body));
    return token;
}

CoreResult<BgsMessage> BgsClient::answer_echo_while_waiting(wire::Wait wait)
{
    while (true) {
        auto message = TRY(read_bgs_message(stream_, wait));
        if (message.header.method() != method::echo || message.header.answers_a_request())
            return message;
        auto echo = TRY(proto::decode<EchoRequest>(message.body));
        TRY(send_rpc_request(stream_, Header::response(message.header.token),
                             proto::encode(EchoResponse{echo.time, std::move(echo.payload)})));
    }
}

CoreResult<std::uint32_t> BgsClient::next_request_token()
{
    if (next_token == std::numeric_limits<std::uint32_t>::max())
        return fail(CoreError::BgsWire, "BGS request token exhausted");
    return next_token++;
}

CoreResult<BgsMessage> BgsClient::await_rpc_response(std::uint32_t token, std::string_view operation)
{
    auto message = TRY(answer_echo_while_waiting(stream_.begin_wait()));
    if (!message.header.answers_a_request())
        return fail(CoreError::Server, "unexpected callback during {}: {}", operation, describe_callee(message.header));
    if (message.header.token != token)
        return fail(CoreError::Server, "unexpected response token during {}: {}", operation, message.header.token);
    TRY(rpc_status_check(message.header, operation));
    return message;
}

} // namespace bgs
