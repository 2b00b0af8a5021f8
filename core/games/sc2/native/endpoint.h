#pragma once
#include "core/error.h"
#include "system/net/tcp.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace sc2 {

struct NativeEndpoint {
    static constexpr std::uint16_t usual_port = 1119;

    /// A name, or an IP address without brackets.
    std::string host;
    std::uint16_t port = usual_port;

    bool operator==(NativeEndpoint const&) const = default;
};

/// "host", "host:port", "::1", "[::1]" or "[::1]:port".
CoreResult<NativeEndpoint> parse_native_endpoint(std::string_view,
                                                 std::uint16_t default_port = NativeEndpoint::usual_port);

/// Tries the host's addresses in turn, with the timeout for each. If all fail, returns the last error.
CoreResult<net::TcpStream> connect_native_endpoint(NativeEndpoint const&, Duration timeout);

/// The address as IPv6. An IPv4 address is mapped to IPv6.
std::array<std::uint8_t, 16> peer_address_bytes(net::Address const&);

} // namespace sc2
