/*
 * Checks endpoint parsing with a table of texts, and the conversion of peer addresses with one
 * IPv4 and one IPv6 example. Nothing here opens a connection.
 */
#include "core/games/sc2/native/endpoint.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2 {
namespace {

TEST(NativeEndpoints, ParseIntoHostAndPort)
{
    constexpr auto bad_ipv6 = "SC2 native endpoint has invalid IPv6 syntax";
    constexpr auto bad_port = "SC2 native endpoint port is not numeric";
    constexpr auto bad_host = "SC2 native endpoint has an invalid host";
    // The second text is "host port" on success and the error detail on failure. The eight-group
    // address shows that a last group of 6112 isn't taken for a port, and 65536 is one more than
    // 16 bits can hold. White space is trimmed at the ends but refused inside a host.
    constexpr std::pair<char const*, char const*> cases[] = {
        {"\u00A0 1.2.3.4:6112\n", "1.2.3.4 6112"},
        {"realm.test", "realm.test 1119"},
        {"realm.test:+0", "realm.test 0"},
        {"[realm.test]:7", "realm.test 7"},
        {"[::1]", "::1 1119"},
        {"[::1]:6112", "::1 6112"},
        {"1:2:3:4:5:6:7:6112", "1:2:3:4:5:6:7:6112 1119"},
        {"[::1", bad_ipv6},
        {"[::1]7", bad_ipv6},
        {"a:b:c", bad_ipv6},
        {"fe80::1%eth0", bad_ipv6},
        {"realm.test:", bad_port},
        {"realm.test:-0", bad_port},
        {"realm.test:++1", bad_port},
        {"realm.test:65536", bad_port},
        {":1119", bad_host},
        {"realm\u2003test", bad_host},
    };
    for (auto const& [text, outcome] : cases) {
        auto const endpoint = parse_native_endpoint(text);
        EXPECT_EQ(endpoint ? fmt::format("{} {}", endpoint->host, endpoint->port) : endpoint.error().detail(), outcome);
    }
}

TEST(NativeEndpoints, PeerAddressIsConvertedToIpv6)
{
    // The port 1 only satisfies the parser, since the conversion ignores it.
    auto const signed_form = [](char const* ip) { return to_hex(peer_address_bytes(*net::Address::parse(ip, 1))); };
    // The IPv4 address gains the ffff prefix, while the IPv6 address below keeps its bytes as they
    // are.
    EXPECT_EQ(signed_form("10.0.0.1"), "00000000000000000000ffff0a000001");
    EXPECT_EQ(signed_form("2001:db8::1"), "20010db8000000000000000000000001");
}

} // namespace
} // namespace sc2
