#include "core/classic/handoff.h"

#include "core/classic/testing/games.h"

#include <gtest/gtest.h>

namespace classic {
namespace {

std::string outcome(std::string_view address, std::string_view ticket = "abc")
{
    auto const handoff =
        check_classic_handoff(bgs_game, address, *SecretBytes::copy_of(as_bytes(ticket)), "Games.test");
    return handoff ? fmt::format("{} {} {} {}", handoff->host, handoff->port, handoff->path, handoff->url)
                   : handoff.error().detail();
}

TEST(ClassicHandoffs, AcceptOnlySecureAddressesInsideTheDomain)
{
    constexpr auto unclean = "New: classic handoff URL is not a clean wss URL";
    constexpr auto outside = "New: classic handoff URL is outside Games.test";
    std::pair<char const*, char const*> const cases[] = {
        {"wss://games.test", "games.test 443 /new wss://games.test/"},
        {"wss://EU.games.test:7/a//?key=secret#b", "eu.games.test 7 /a/new?key=secret wss://eu.games.test:7/a//"},
        {"games.test", "New: ProcessTask returned an invalid classic URL"},
        {"wss://", "New: ProcessTask returned an invalid classic URL"},
        {"ws://games.test", unclean},
        {"wss://games.test@evil.test", unclean},
        {"wss://mygames.test", outside},
        {"wss://games.test.evil", outside},
        {"wss://evil.test\\.games.test", outside},
    };
    for (auto const& [address, expected] : cases)
        EXPECT_EQ(outcome(address), expected) << address;
    EXPECT_EQ(outcome("ws://", "abcd"), "New: classic handoff ticket is not 3 bytes");
}

} // namespace
} // namespace classic
