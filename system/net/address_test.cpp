/*
 * Checks which addresses count as public, with cases next to the edges of special ranges, and
 * which hosts resolve without a lookup.
 */
#include "system/net/address.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace net {
namespace {

TEST(Address, DistinguishesPublicFromPrivateAddresses)
{
    for (auto const* const ip : {"192.0.2.1", "172.32.0.1", "100.128.0.1", "2001:db8::1", "::ffff:192.0.2.1"})
        EXPECT_TRUE(Address::parse(ip, 80)->is_public()) << ip;
    // An IPv4 address mapped into IPv6 is judged by its IPv4 part.
    for (auto const* const ip : {"127.9.9.9", "0.0.0.0", "10.1.2.3", "172.31.255.255", "192.168.0.1", "169.254.1.1",
                                 "255.255.255.255", "::1", "::", "fe80::1", "fd00::1", "::ffff:10.0.0.1"})
        EXPECT_FALSE(Address::parse(ip, 80)->is_public()) << ip;
}

TEST(Address, ResolvesLiteralsAndLocalNamesWithoutDns)
{
    EXPECT_EQ(must(resolve("[0::1]", 80)).at(0).to_string(), "[::1]:80");
    EXPECT_EQ(must(resolve("Login.Localhost", 443)).at(0).to_string(), "127.0.0.1:443");
    // Length 18 is 9 characters, the null byte and 8 more, so the host must not pass as 127.0.0.1.
    EXPECT_FALSE(resolve(std::string_view("127.0.0.1\0.example", 18), 80));
}

} // namespace
} // namespace net
