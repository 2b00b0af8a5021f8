#pragma once

#include "system/result.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

struct sockaddr;

namespace net {

/// An IP address and a port.
struct Address {
    enum class Family { V4, V6 };

    Family family = Family::V4;
    std::array<std::uint8_t, 16> ip{}; ///< The first four bytes for `V4`.
    std::uint16_t port = 0;

    static Address loopback(std::uint16_t port) { return {Family::V4, {127, 0, 0, 1}, port}; }
    /// From "10.0.0.1", "::1" or "[::1]".
    static std::optional<Address> parse(std::string_view ip, std::uint16_t port);
    static Address from_native(sockaddr const&);

    std::string ip_text() const;
    /// "10.0.0.1:80" or "[::1]:80".
    std::string to_string() const;

    /// Not this machine, its link, a private network or any other range that the internet doesn't route.
    bool is_public() const;

    bool operator==(Address const&) const = default;
};

/// The host's addresses in the resolver's order, at least one. "localhost" and all names below it are 127.0.0.1.
Result<std::vector<Address>> resolve(std::string_view host, std::uint16_t port);

} // namespace net
