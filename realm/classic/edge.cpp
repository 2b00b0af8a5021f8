/*
 * Accepts TLS connections, upgrades them to WebSockets and hands each one to the service of the
 * game that its path selects. The service runs inside the connection's handler, and what it has
 * queued is written out after it returns. An error at any step ends that connection and is traced.
 */
#include "realm/classic/edge.h"

#include "core/classic/handoff.h"
#include "core/trace.h"
#include "realm/hosts.h"
#include "system/net/tls.h"

#include <algorithm>

namespace realm {
namespace {

constexpr auto handshake_timeout = 30s;
constexpr std::uint32_t scrambler_salt = 0x1C0FFEE5;

CoreResult<> serve(net::TcpStream tcp, net::Identity const& identity, std::vector<ClassicService> const& services)
{
    auto tls = TRY(net::TlsStream::accept(std::move(tcp), identity, handshake_timeout));
    auto const upgrade = TRY(ServerSocket::read_upgrade(tls));
    // The query is cut off first, as it would hide the suffix. The first match wins, so a suffix
    // that is itself the end of another must come later in the list.
    auto const service = std::ranges::find_if(services, [&](ClassicService const& offered) {
        return classic::without_query(upgrade.target).ends_with(offered.game.path_suffix);
    });
    if (service == services.end())
        return fail(ServerSocket::turn_away(tls, "404 Not Found"));

    // With `Framing::Joined`, the link queues messages under its lock, and writes them after releasing the lock.
    auto socket = TRY(ServerSocket::accept(tls, upgrade, std::nullopt, {.framing = Framing::Joined}));
    auto const key = TRY(classic::scramble_key_from_websocket_key(
        *http::find_header(upgrade.headers, "Sec-WebSocket-Key"), program_code(service->game.product), scrambler_salt));
    // `tls` is declared before the socket and the link, so it is destroyed after them.
    ClassicLink link(std::move(socket), classic::Scrambler(key), tls.shutdown_handle());
    service->serve(link);
    return link.finish();
}

} // namespace

Result<ClassicEdge> ClassicEdge::open(Premises& premises, std::vector<ClassicService> services)
{
    auto const identity = TRY(premises.identity_for({host::classic_edge}));
    auto server = TRY(premises.reopen("classic_edge", [&](std::uint16_t port) {
        // The handler outlives this call, so it owns copies. The copied services still refer to
        // their `ClassicGame` objects, which must outlive the server.
        return net::Server::start(port, [identity, services](net::TcpStream tcp) {
            if (auto const served = serve(std::move(tcp), identity, services); !served)
                trace::line_fmt("[realm] a classic connection failed: {}", served.error().to_string());
        });
    }));
    // Reached after the server has started, so a failed start leaves these two settings unwritten.
    // The salt must be the one that `serve` uses.
    premises.profile().set(service_field::service_domain, host::domain);
    premises.profile().set(service_field::scrambler_salt, fmt::format("{:#x}", scrambler_salt));
    return ClassicEdge(std::move(server));
}

std::string ClassicEdge::address() const
{
    return fmt::format("wss://{}:{}/edge/", host::classic_edge, server_.port());
}

} // namespace realm
