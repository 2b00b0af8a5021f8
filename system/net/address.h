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

    /// Whether the internet routes this address, unlike loopback, link-local, private and other special ranges.
    bool is_public() const;

    bool operator==(Address const&) const = default;
};

/// The host's addresses in the resolver's order, at least one. "localhost" and its subdomains are 127.0.0.1.
Result<std::vector<Address>> resolve(std::string_view host, std::uint16_t port);

} // namespace net
