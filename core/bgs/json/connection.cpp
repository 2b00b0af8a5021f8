#include "core/bgs/json/connection.h"

#include "core/bgs/json/envelope.h"
#include "core/secret.h"
#include "core/wire/connect.h"

#include <limits>

namespace bgs::json {

CoreResult<JsonRpcConnection> JsonRpcConnection::open(classic::ClassicGame const& game, ServiceProfile const& profile,
                                                      Duration timeout, Clock const& clock, Random& random)
{
    auto const host = TRY(profile.text(game.host));
    auto const port = TRY(profile.port(service_field::front_door_port));
    wire::ConnectOptions options{.clock = clock, .random = random};
    options.sub_protocol = TRY(profile.text(game.sub_protocol));
    options.trust_roots = TRY(profile.trust_roots());
    return JsonRpcConnection(TRY(wire::connect_websocket(host, port, timeout, options)), game);
}

CoreResult<> JsonRpcConnection::connect()
{
    auto answer = TRY(call(method::connect, [](Writer& body) {
        body.key("use_bindless_rpc").boolean(true);
        body.key("metering_level").text("METERING_LEVEL_CATEGORIZED");
    }));
    auto response = TRY(read<ConnectResponse>(std::move(answer.body)));
    if (!response.ciid)
        return fail(CoreError::BgsWire, "Connect returned no ciid");
    ciid = TRY(make_secret(as_bytes(*response.ciid)));
    wipe(*response.ciid);
    connected_region = response.connected_region;
    return {};
}

CoreResult<SecretBytes> JsonRpcConnection::generate_auth_token()
{
    auto answer =
        TRY(call(method::generate_auth_token, [this](Writer& body) { body.key("title_id").number(game_->title_id); }));
    auto response = TRY(read<GenerateAuthTokenResponse>(std::move(answer.body)));
    if (!response.auth_token)
        return fail(CoreError::Authentication, "GenerateAuthToken returned no token");
    return *std::move(response.auth_token);
}

CoreResult<Envelope> JsonRpcConnection::call(Procedure const& procedure, Body const& body)
{
    auto const token = TRY(send_request(procedure, body));
    for (auto wait = begin_wait();;) {
        auto envelope = TRY(read_envelope(wait));
        if (!envelope.is_response || envelope.token != token)
            continue;
        if (envelope.failed_status)
            return fail(failed_status_error(procedure, *envelope.failed_status));
        return envelope;
    }
}

CoreResult<std::uint64_t> JsonRpcConnection::send_request(Method method, Body const& write_body)
{
    if (next_token == std::numeric_limits<std::uint64_t>::max())
        return fail(CoreError::BgsWire, "BGS request token exhausted");
    auto const token = next_token++;

    Writer request;
    write_rpc_header_json(request.open_array(), {token, method});
    write_body(request.open_object());
    request.close_object().close_array();

    wire::WebSocketMessage message{wire::WebSocketMessage::Kind::Text, to_bytes(request.document())};
    auto sent = stream_.send_message(message);
    wipe(message.payload);
    TRY(std::move(sent));
    return token;
}

wire::Wait JsonRpcConnection::begin_wait() const
{
    auto wait = stream_.begin_wait();
    wait.overdue = wire::held_open_error;
    return wait;
}

CoreResult<Envelope> JsonRpcConnection::read_envelope(wire::Wait& wait)
{
    auto text = TRY(stream_.recv_text(wait));
    auto envelope = Envelope::parse(text);
    wipe(text);
    return envelope;
}

CoreError failed_status_error(Procedure const& procedure, std::string_view status)
{
    return {CoreError::BgsWire, fmt::format("{} failed with status {}", procedure.name, status)};
}

} // namespace bgs::json
