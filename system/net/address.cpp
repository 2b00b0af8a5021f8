/*
 * Turns host names and address texts into `Address` values and decides which of them are public.
 * `resolve` takes literal addresses and localhost names itself and leaves only the rest to the
 * system's resolver. `is_public` compares the leading bits of an address with fixed ranges. An
 * IPv4 address occupies the first four bytes of `ip`, in network order.
 */
#include "system/net/address.h"

#include "system/bytes.h"
#include "system/strings.h"

#include <fmt/core.h>

#include <algorithm>
#include <arpa/inet.h>
#include <cstring>
#include <memory>
#include <netdb.h>

namespace net {
namespace {

struct Range {
    std::string_view first;
    int prefix_bits;
};

constexpr Range unrouted_ranges[] = {
    {"0.0.0.0", 8},     {"10.0.0.0", 8},   {"100.64.0.0", 10},  {"127.0.0.0", 8},   {"169.254.0.0", 16},
    {"172.16.0.0", 12}, {"192.0.0.0", 24}, {"192.168.0.0", 16}, {"198.18.0.0", 15}, {"224.0.0.0", 3},
};
constexpr Range global_v6{"2000::", 3};
/// IPv6 addresses whose last four bytes are an IPv4 address.
constexpr Range v4_carriers[] = {{"::ffff:0:0", 96}, {"64:ff9b::", 96}};

bool contains(Range range, Address const& address)
{
    // The tables must hold valid addresses, since the result of `parse` is used unchecked.
    auto const first = *Address::parse(range.first, 0);
    // Counts from the highest bit of the first byte: index 10 is in byte 1, shifted right by 5.
    auto const bit = [](Address const& of, int index) { return of.ip[index / 8] >> (7 - index % 8) & 1; };
    for (int index = 0; index < range.prefix_bits; ++index)
        if (bit(first, index) != bit(address, index))
            return false;
    return first.family == address.family;
}

bool is_localhost(std::string_view host)
{
    auto const name = strings::ascii_lower(host);
    // The dot matters: "notlocalhost" is not a local name.
    return name == "localhost" || name.ends_with(".localhost");
}

} // namespace

std::optional<Address> Address::parse(std::string_view ip, std::uint16_t port)
{
    // `inet_pton` stops at a zero byte and would ignore whatever follows it.
    if (ip.find('\0') != ip.npos)
        return std::nullopt;
    // URLs put IPv6 addresses in brackets, as in "[::1]".
    if (ip.starts_with('[') && ip.ends_with(']'))
        ip = ip.substr(1, ip.size() - 2);
    Address address{.family = ip.find(':') == ip.npos ? Family::V4 : Family::V6, .port = port};
    if (inet_pton(address.family == Family::V4 ? AF_INET : AF_INET6, std::string(ip).c_str(), address.ip.data()) != 1)
        return std::nullopt;
    return address;
}

// Every family other than AF_INET6 is read as IPv4, so callers must pass only these two.
Address Address::from_native(sockaddr const& native)
{
    Address address;
    if (native.sa_family == AF_INET6) {
        auto const& v6 = reinterpret_cast<sockaddr_in6 const&>(native);
        address = {.family = Family::V6, .port = ntohs(v6.sin6_port)};
        std::memcpy(address.ip.data(), &v6.sin6_addr, sizeof v6.sin6_addr);
    } else {
        auto const& v4 = reinterpret_cast<sockaddr_in const&>(native);
        address.port = ntohs(v4.sin_port);
        std::memcpy(address.ip.data(), &v4.sin_addr, sizeof v4.sin_addr);
    }
    return address;
}

std::string Address::ip_text() const
{
    std::array<char, INET6_ADDRSTRLEN> text{};
    inet_ntop(family == Family::V4 ? AF_INET : AF_INET6, ip.data(), text.data(), text.size());
    return text.data();
}

std::string Address::to_string() const
{
    return family == Family::V4 ? fmt::format("{}:{}", ip_text(), port) : fmt::format("[{}]:{}", ip_text(), port);
}

bool Address::is_public() const
{
    auto const holds_this = [this](Range range) { return contains(range, *this); };
    if (family == Family::V4)
        return std::ranges::none_of(unrouted_ranges, holds_this);
    if (std::ranges::any_of(v4_carriers, holds_this))
        return Address{.ip = {ip[12], ip[13], ip[14], ip[15]}}.is_public();
    return holds_this(global_v6);
}

Result<std::vector<Address>> resolve(std::string_view host, std::uint16_t port)
{
    if (host.find('\0') != host.npos)
        return fail("a host name cannot contain a zero byte");
    if (auto const literal = Address::parse(host, port))
        return std::vector{*literal};
    if (is_localhost(host))
        return std::vector{Address::loopback(port)};

    // Naming one socket type avoids getting each address once per type.
    addrinfo const wish{.ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (auto const status = getaddrinfo(std::string(host).c_str(), nullptr, &wish, &found); status != 0)
        return fail(Error::Kind::NotFound, gai_strerror(status));
    // Keeps the start of the list for freeing, since the loop below moves `found` to the end.
    std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> const owner(found, freeaddrinfo);

    std::vector<Address> addresses;
    // The lookup was made without a service, so the port has to be filled in here.
    for (; found; found = found->ai_next)
        addresses.emplace_back(Address::from_native(*found->ai_addr)).port = port;
    return addresses;
}

} // namespace net
