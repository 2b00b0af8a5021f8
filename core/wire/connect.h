#pragma once
#include "core/wire/websocket.h"
#include "system/net/certificates.h"

#include <optional>
#include <string>

namespace wire {

struct ConnectOptions {
    std::string path = "/";
    std::optional<std::string> sub_protocol;
    Policy policy = Policy::FrontDoor;
    net::TrustRoots trust_roots;
    /// The clock and the random source must outlive the connection.
    Clock const& clock = real_clock();
    Random& random = secure_random();
};

/// Opens a secure WebSocket at the host's first address. The timeout applies to each step, and later to each message
/// that is sent or awaited.
CoreResult<WebSocketStream> connect_websocket(std::string const& host, std::uint16_t port, Duration timeout,
                                              ConnectOptions const&);

} // namespace wire
