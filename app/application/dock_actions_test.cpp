/*
 * Tests how a dock action is read from the command line and how it gets from
 * `hand_over_dock_action` to a listening client. The fixture's runtime folder is a temporary one,
 * so both sides meet at a socket inside it. The listener runs on another thread and passes what it
 * hears through a channel, as the number followed directly by the token.
 */
#include "app/application/dock_actions.h"

#include "app/application/command_line.h"
#include "system/channel.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"
#include "system/testing/tools.h"

#include <gtest/gtest.h>

namespace app {
namespace {

TEST(CommandLine, UsesTheFirstDockActionAndPrefersTheProtocolViewer)
{
    struct Case {
        std::vector<std::string_view> arguments;
        std::optional<std::uint64_t> dock_action;
        RunMode mode = RunMode::Client;
    };
    // 300 is a valid number here, although it is too large for the handover. 18446744073709551616
    // is 2 to the power of 64, one more than the type can hold. After the invalid "7x", the later
    // 3 isn't considered.
    Case const cases[] = {
        {{"app"}},
        {{"app", "other", "--dock-action", "+7"}, 7},
        {{"app", "--dock-action", "300"}, 300},
        {{"app", "--dock-action"}},
        {{"app", "--dock-action", "+"}},
        {{"app", "--dock-action", "-1"}},
        {{"app", "--dock-action", "18446744073709551616"}},
        {{"app", "--dock-action", "7x", "--dock-action", "3"}},
        {{"app", "--dock-action", "2", "--protocol-viewer"}, std::nullopt, RunMode::ProtocolViewer},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.arguments.back());
        EXPECT_EQ(CommandLine::read(c.arguments).dock_action, c.dock_action);
        EXPECT_EQ(CommandLine::read(c.arguments).mode, c.mode);
    }
}

class DockActions : public testing::Test {
protected:
    std::unique_ptr<Mailbox> listen()
    {
        return listen_for_dock_actions(environment, [sender = heard.sender](DockAction const& action) {
            sender.send(std::to_string(action.number) + action.activation);
        });
    }

    std::string next() { return heard.receiver.receive_within(hang_limit).value(); }

    // Must stay ahead of `environment` and `place`, which are initialized from it.
    TemporaryFolder folder;
    Environment environment{Environment::Variables{{"XDG_RUNTIME_DIR", folder.path()}}};
    Path place = folder / "Ombrivantel-Dock-Actions";
    Channel<std::string> heard = Channel<std::string>::unbounded();
};

TEST_F(DockActions, AreDeliveredInOrderToTheFirstClientOnly)
{
    // Nobody listens yet, so all ten attempts fail, with a pause of 20 ms after each.
    EXPECT_FALSE(hand_over_dock_action(environment, 1));
    auto const first = listen();
    EXPECT_FALSE(listen());
    EXPECT_EQ(std::filesystem::status(place).permissions(), std::filesystem::perms(0600));

    // An empty message isn't one byte long, so the listener takes it for a token and reports no
    // action.
    must(Mailbox::deliver(place, {}));
    // Cut to one byte, 257 would arrive as 1.
    EXPECT_FALSE(hand_over_dock_action(environment, 257));
    EXPECT_TRUE(hand_over_dock_action(environment, 3));
    EXPECT_TRUE(hand_over_dock_action(environment, 0));
    EXPECT_EQ(next(), "3");
    EXPECT_EQ(next(), "0");
}

TEST_F(DockActions, CarryTheActivationToken)
{
    auto const client = listen();
    auto const hand_over = [this](Environment::Variables started_with) {
        started_with.emplace("XDG_RUNTIME_DIR", folder.path());
        EXPECT_TRUE(hand_over_dock_action(Environment(std::move(started_with)), 2));
        return next();
    };
    EXPECT_EQ(hand_over({{"DESKTOP_STARTUP_ID", " from X"}, {"XDG_ACTIVATION_TOKEN", " from Wayland"}}),
              "2 from Wayland");
    // An empty Wayland token counts as missing, so the X11 one is used.
    EXPECT_EQ(hand_over({{"DESKTOP_STARTUP_ID", " from X"}, {"XDG_ACTIVATION_TOKEN", ""}}), "2 from X");
    EXPECT_EQ(hand_over({}), "2");

    must(Mailbox::deliver(place, hex("02"))); // older client versions send no token
    EXPECT_EQ(next(), "2");
}

TEST_F(DockActions, ReplaceTheSocketOfACrashedClient)
{
    {
        auto const dying = listen();
        // Moved away before the mailbox ends and moved back afterwards, the socket's file outlives
        // its listener, as it would after a crash.
        std::filesystem::rename(place, folder / "left");
    }
    std::filesystem::rename(folder / "left", place);

    auto const successor = listen();
    EXPECT_TRUE(hand_over_dock_action(environment, 2));
    EXPECT_EQ(next(), "2");
}

} // namespace
} // namespace app
