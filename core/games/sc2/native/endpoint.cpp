/*
 * Turns the text of an endpoint into a host and a port, connects to it over TCP, and converts a
 * peer address to sixteen bytes. Parsing trims the text, splits it by its brackets or its single
 * colon, reads the port and then checks the host. The pieces are views into the caller's text
 * until the host is copied into the result. Connecting resolves the host and goes through the
 * addresses until one accepts.
 */
#include "core/games/sc2/native/endpoint.h"

#include "system/decimal.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <optional>

namespace sc2 {
namespace {

constexpr auto bad_ipv6_text = "SC2 native endpoint has invalid IPv6 syntax";

// An absent port and an empty one differ: "realm.test" has none and gets the default, but
// "realm.test:" has an empty one, which `parse_port` refuses.
struct EndpointTexts {
    std::string_view host;
    std::optional<std::string_view> port;
};

// Expects the text to start with '[', which the caller has checked.
CoreResult<EndpointTexts> split_bracketed(std::string_view text)
{
    auto const closing = text.find(']');
    if (closing == std::string_view::npos)
        return fail(CoreError::BgsWire, bad_ipv6_text);
    // In "[::1]:6112" the closing bracket is at index 4, so the host is the 3 characters from
    // index 1, and ":6112" is the rest.
    auto const host = text.substr(1, closing - 1);
    auto const rest = text.substr(closing + 1);
    if (rest.empty())
        return EndpointTexts{host};
    if (!rest.starts_with(':'))
        return fail(CoreError::BgsWire, bad_ipv6_text);
    return EndpointTexts{host, rest.substr(1)};
}

/// A text with more than one colon is an IPv6 address without a port.
EndpointTexts split_plain(std::string_view text)
{
    // Two pieces mean exactly one colon. "a:b:c" gives three, so it is kept whole as the host, and
    // `check_host` refuses it later because it isn't an IPv6 address.
    auto const pieces = strings::split(text, ':');
    return pieces.size() == 2 ? EndpointTexts{pieces[0], pieces[1]} : EndpointTexts{text};
}

// The 16-bit type sets the upper limit, so "65536" fails just as text without digits does.
CoreResult<std::uint16_t> parse_port(std::string_view text)
{
    if (auto const port = strings::parse_decimal<std::uint16_t>(text))
        return *port;
    return fail(CoreError::BgsWire, "SC2 native endpoint port is not numeric");
}

CoreResult<> check_host(std::string_view host)
{
    if (host.empty() || std::ranges::any_of(unicode::characters(host), unicode::is_white_space))
        return fail(CoreError::BgsWire, "SC2 native endpoint has an invalid host");
    // A colon is accepted only in a host that parses as an address. The port 0 is a filler for the
    // parser. A name without a colon isn't checked any further here.
    if (host.find(':') != std::string_view::npos && !net::Address::parse(host, 0))
        return fail(CoreError::BgsWire, bad_ipv6_text);
    return {};
}

} // namespace

CoreResult<NativeEndpoint> parse_native_endpoint(std::string_view text, std::uint16_t default_port)
{
    text = unicode::trim(text);
    auto const texts = text.starts_with('[') ? TRY(split_bracketed(text)) : split_plain(text);
    // The port is parsed before the host is checked, so a text that is wrong in both is reported
    // for its port.
    auto const port = texts.port ? TRY(parse_port(*texts.port)) : default_port;
    TRY(check_host(texts.host));
    return NativeEndpoint{std::string(texts.host), port};
}

CoreResult<net::TcpStream> connect_native_endpoint(NativeEndpoint const& endpoint, Duration timeout)
{
    auto const addresses = TRY(net::resolve(endpoint.host, endpoint.port));
    // This error is returned only if the list of addresses is empty. Otherwise each failed attempt
    // replaces it.
    CoreError failure(CoreError::Transport,
                      fmt::format("SC2 native endpoint {}:{} resolved to no addresses", endpoint.host, endpoint.port));
    for (auto const& address : addresses) {
        auto stream = net::TcpStream::connect(address, timeout);
        if (stream)
            return *std::move(stream);
        failure = std::move(stream).error();
    }
    return fail(std::move(failure));
}

std::array<std::uint8_t, 16> peer_address_bytes(net::Address const& address)
{
    auto const& ip = address.ip;
    if (address.family == net::Address::Family::V6)
        return ip;
    return {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF, ip[0], ip[1], ip[2], ip[3]};
}

} // namespace sc2
