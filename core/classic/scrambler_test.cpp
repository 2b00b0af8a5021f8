#include "core/classic/scrambler.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace classic {
namespace {

TEST(Scrambling, RestartsWithEachMessage)
{
    Scrambler scrambler(0x12345678);
    EXPECT_EQ(scrambler.encode(Bytes(8)), hex("75 CD 25 4B 84 E2 EA F2"));
    EXPECT_EQ(scrambler.decode(hex("75 CD 24")), hex("00 00 01"));
}

TEST(Scrambling, TheKeyComesFromTheUpgradeTheGameAndTheSalt)
{
    // Keys computed independently of this code. Some nonces have bytes of 0x80 or more, which are sign-extended.
    std::tuple<char const*, char const*, std::uint32_t> const cases[] = {
        {"AQIDBAUGBwgJCgsMDQ4PEA==", "S1", 0x021CCCF8}, {"AQIDBAUGBwgJCgsMDQ4PEA==", "W3", 0x021CCDF8},
        {"ESIzhJUGp7gJygvc7f6PEA==", "S1", 0xE21CDC88}, {"ESIzhJUGp7gJygvc7f6PEA==", "W3", 0xE21CDD88},
        {"gQAAAAAAAAAAAAAAAAAAAA==", "S1", 0xFFFFFFF9}, {"AAAAAIAAAAAAAAAAAAAAAA==", "S1", 0xEDE23178},
        {"AAAAAIAAAAAAAAAAAAAAAA==", "W3", 0xEDE03078}, {"AAECAwQFBgcICQoLDA0ODw==", "S1", 0x101DCEF8},
        {"AAECAwQFBgcICQoLDA0ODw==", "W3", 0x101DCEF8},
    };
    for (auto const& [nonce, program, key] : cases)
        EXPECT_EQ(must(scramble_key_from_websocket_key(nonce, program, 0x12345678)), key) << nonce << program;

    EXPECT_EQ(error_text(scramble_key_from_websocket_key("?", "S1", 0)),
              "transport error: Sec-WebSocket-Key is not valid base64");
    EXPECT_EQ(error_text(scramble_key_from_websocket_key("YWJj", "S1", 0)),
              "transport error: Sec-WebSocket-Key decoded to 3 bytes; expected 16");
}

} // namespace
} // namespace classic
