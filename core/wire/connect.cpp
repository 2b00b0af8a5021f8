#include "core/wire/connect.h"

#include "core/capture/capture.h"
#include "core/wire/upgrade.h"
#include "system/crypto.h"
#include "system/net/tls.h"
#include "system/url.h"

#include <algorithm>

namespace wire {
namespace {

constexpr std::size_t key_size = 16;

bool has_blank_or_control(std::string_view text)
{
    return std::ranges::any_of(text, [](unsigned char c) { return c <= ' ' || c == 0x7f; });
}

CoreResult<UpgradeRequest> prepare_request(std::string const& host, std::uint16_t port, ConnectOptions const& options)
{
    UpgradeRequest request{
        .authority = fmt::format("{}:{}", host, port),
        .path = options.path,
        .sub_protocol = options.sub_protocol,
        .key = crypto::base64_encode(options.random.bytes<key_size>()),
    };
    // `Url::parse` would repair blanks and control characters, but the request contains host and path unchanged.
    if (has_blank_or_control(request.uri()))
        return fail(CoreError::Transport, "invalid BGS URI: it has a blank or a control character");
    if (auto const parsed = Url::parse(request.uri()); !parsed)
        return fail(CoreError::Transport, "invalid BGS URI: {}", parsed.error().text);
    if (has_blank_or_control(request.sub_protocol.value_or("")))
        return fail(CoreError::Transport, "invalid BGS request: the sub-protocol has a blank or a control character");
    return request;
}

CoreResult<net::TcpStream> connect_to_first_address(std::string const& host, std::uint16_t port, Duration timeout)
{
    auto const addresses = TRY(net::resolve(host, port));
    if (addresses.empty())
        return fail(CoreError::Transport, "Battle.net hostname resolved to no addresses");
    return TRY(net::TcpStream::connect(addresses.front(), timeout));
}

} // namespace

CoreResult<WebSocketStream> connect_websocket(std::string const& host, std::uint16_t port, Duration timeout,
                                              ConnectOptions const& options)
{
    auto const request = TRY(prepare_request(host, port, options));
    auto tcp = TRY(connect_to_first_address(host, port, timeout));
    inspect::capture_http_request("GET", request.shown_uri(), request.headers(), {});

    bool const at_front_door = options.policy == Policy::FrontDoor;
    auto tls = net::TlsStream::connect(std::move(tcp), host, options.trust_roots, timeout);
    if (!tls && at_front_door)
        return fail(handshake_error(tls.error().text));
    if (!tls)
        return fail(CoreError::Transport, "TLS handshake failed: {}", tls.error().text);

    auto const upgrade = at_front_door ? front_door_upgrade : classic_edge_upgrade;
    auto upgraded = TRY(upgrade(std::make_unique<net::TlsStream>(*std::move(tls)), request, timeout));
    return WebSocketStream(std::move(upgraded), options.policy, timeout, options.clock, options.random);
}

} // namespace wire
