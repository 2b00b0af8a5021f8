/*
 * Runs the client against a scripted worker and checks what the warning dialog shows, blocks and
 * lets through. Tests feed in `ClientEvent`s, press keys or click by element id, and then look at
 * the window or at the commands that the worker received. Time moves by explicit advances, which
 * matters because the dialog treats input differently just after it appears.
 */
#include "app/application/actions.h"
#include "app/sessions/controller.h"
#include "app/sessions/notices.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;

class WarningModal : public testing::Test, public ScriptedClient {
protected:
    WarningModal()
    {
        install_application_actions();
        install_window_actions(window().window(), view());
        connect({"S2", "W3"});
        // Discards the commands of the initial connections, so that a later `take` counts the
        // retries alone.
        worker().take<SessionCommand::Connect>();
    }

    void press_and_wait(std::string_view key)
    {
        window().key(key);
        // Gives a closing dialog the time to leave the window before the test looks again.
        advance(300ms);
    }
};

TEST_F(WarningModal, DisconnectedDialogStaysUntilReconnectedAndKeepsTheDraft)
{
    enter();
    window().click("composer");
    // The other game fails first, and its error must not open a dialog over the shown game.
    report(ClientEvent::Failed{"Gone too."}, ProductKind::Warcraft3);
    EXPECT_FALSE(window().has("warning-modal"));

    report(ClientEvent::Failed{"The line went dead."});
    window().type("I am ");
    window().click(toolkit::Point{20, 400});
    press_and_wait("enter");
    EXPECT_TRUE(window().shows("The line went dead."));

    window().click("disconnect-reconnect");
    // The second click must not queue another attempt: exactly one Connect is expected below.
    window().click("disconnect-reconnect");
    EXPECT_EQ(worker().take<SessionCommand::Connect>().size(), 1);
    connect();
    EXPECT_FALSE(window().has("warning-modal"));
    say("back");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).text, "I am back");
}

TEST_F(WarningModal, DisconnectedDialogReturnsAfterANoticeIsClosed)
{
    enter();
    report(ClientEvent::Failed{"The line went dead."});
    // Puts a notice over the lost connection. Escape closes just the notice, so the QUIT button is
    // there again for the next click.
    toolkit::perform(action::check_for_updates);
    press_and_wait("escape");
    window().click("disconnect-quit");
    desktop().settle();
    EXPECT_TRUE(desktop().has_quit);
}

TEST_F(WarningModal, PlainNoticeOverTheGamesListBlocksItsKeysAndClicks)
{
    advance(2s);
    toolkit::perform(action::check_for_updates);
    window().frame();
    EXPECT_TRUE(window().shows("Automatic updates are available"));
    window().key("enter");
    window().click("picker-refresh");
    press_and_wait("escape");
    EXPECT_FALSE(window().has("warning-modal"));
    // Enter would have changed the mode and the refresh button would have set the start time, so
    // these two checks show that neither input got past the notice.
    EXPECT_TRUE(view().games.mode.is<GamesScreenMode::Idle>());
    EXPECT_FALSE(view().games.refresh_started_at);
}

TEST_F(WarningModal, LongMessageScrollsAndKeepsTheButtonVisible)
{
    show_plain_notice(view(), "SIGN OUT", std::string(3000, 'x') + " the end");
    window().advance(500ms);
    EXPECT_TRUE(window().bounds("warning-modal").contains(window().bounds("channel-error-close").center()));
    // Scrolls far beyond the length of the text, so the view must stop with the last words
    // visible.
    window().wheel("warning-message", 10'000);
    EXPECT_TRUE(window().bounds("warning-message").contains(window().text_bounds("end").center()));
    window().click("channel-error-close");
    advance(300ms);
    EXPECT_FALSE(window().has("warning-modal"));
}

TEST_F(WarningModal, DisconnectedDialogIgnoresInputRightAfterItAppears)
{
    enter();
    say("/w Ilka psst");
    // Delivers the failure with a single tick and no `advance` before the key press, so the dialog
    // has only just appeared.
    worker().send(ClientEvent::Failed{"The line went dead."});
    controller_tick(view());
    window().key("escape");
    EXPECT_TRUE(window().shows("The line went dead."));
    window().type("good evening, all");
    EXPECT_EQ(sc2_ui().inputs.composer->text(), "good evening, all") << "Escape has closed the whisper";

    // Both ways out are clicked too early and must do nothing: the message stays and the client
    // keeps running.
    window().click("disconnect-games-list");
    window().click("disconnect-quit");
    desktop().settle();
    EXPECT_TRUE(window().shows("The line went dead."));
    EXPECT_FALSE(desktop().has_quit);
}

TEST_F(WarningModal, DisconnectedDialogLeadsToTheGamesListForARetry)
{
    std::function<void()> const ways_out[] = {
        [this] { window().key("escape"); },
        [this] { window().click("disconnect-games-list"); },
    };
    for (auto const& leave : ways_out) {
        enter();
        report(ClientEvent::Failed{"The line went dead."});
        // Waits past the period in which the new dialog ignores input. Without this, neither way
        // out would work.
        window().advance(500ms);
        leave();
        window().advance(2s);
        ASSERT_TRUE(window().has("games-only"));
        EXPECT_FALSE(window().has("warning-modal"));

        window().click({"game-card", 0});
        EXPECT_EQ(worker().take<SessionCommand::Connect>().size(), 1);
        // Connects again so that the second round starts from the same state as the first.
        connect();
    }
}

} // namespace
} // namespace app
