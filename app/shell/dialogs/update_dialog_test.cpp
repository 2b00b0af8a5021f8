/*
 * Tests the startup check and the update dialog against an engine played by the test. Events go in
 * as JSON through a channel, and the commands sent back are collected in `sent_`. `StartUpCheck`
 * begins while the first check is running; `UpdateDialogs` ends that check without an offer and
 * asks for another, so its tests begin with an open dialog. Time moves only when a test advances
 * it, which makes the deadlines exact.
 */
#include "app/sessions/notices.h"
#include "app/sessions/update_check.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using enum UpdateCommand;
using testing::ElementsAre;

constexpr auto offer = R"({"kind":"available","version":"0.2.0","notes":"Quicker whispers.\n\nFewer crashes."})";
constexpr auto checking = R"({"kind":"checking"})";
constexpr auto failure = R"({"kind":"error","message":"No route."})";
constexpr auto up_to_date = R"({"kind":"not_found","message":"You have the newest version."})";

/// A client that has just started. The test takes the place of its update engine.
class StartUpCheck : public testing::Test, public ScriptedClient {
protected:
    StartUpCheck()
    {
        // Must be set before `restart`, so that the new client starts this engine and its first
        // check is recorded. The receiver is moved out, so the engine can be started once per
        // test.
        start_update_engine = [this] {
            return UpdateEngine{[this](UpdateCommand command) { sent_.push_back(command); },
                                std::move(events_.receiver)};
        };
        restart();
        window();
    }

    void engine_reports(std::string event)
    {
        ASSERT_TRUE(events_.sender.send(std::move(event)));
        // The event is handled at the pump's next tick, so the clock has to move before its effect
        // can be checked.
        advance(ControllerPump::tick_spacing);
    }

    // Empties the list, so a second call returns just what was sent since the first.
    std::vector<UpdateCommand> commands() { return std::exchange(sent_, {}); }
    std::size_t new_connections() { return worker().take<SessionCommand::Connect>().size(); }

    std::string buttons() { return window().read("update-secondary") + " / " + window().read("update-primary"); }

private:
    std::vector<UpdateCommand> sent_;
    Channel<std::string> events_ = Channel<std::string>::unbounded();
};

/// The startup check has found nothing, and the user has just asked for another check.
class UpdateDialogs : public StartUpCheck {
protected:
    UpdateDialogs()
    {
        // Drops the startup check's command. The `Check` that the tests below expect first is the
        // one from `request_update_check`.
        commands();
        engine_reports(up_to_date);
        connect();
        request_update_check(view());
        window().advance(500ms);
    }
};

TEST_F(StartUpCheck, DelaysTheConnectionAndShowsNothingWithoutAnOffer)
{
    EXPECT_THAT(commands(), ElementsAre(Check));
    engine_reports(checking);
    // News that the check is running does not end it, so the connection still has to wait.
    EXPECT_EQ(new_connections(), 0);
    EXPECT_FALSE(window().has("update-modal"));

    engine_reports(failure);
    EXPECT_EQ(new_connections(), 1);
    EXPECT_FALSE(window().has("update-modal"));
    // This passes the startup deadline, which must not start a second connection after the check
    // has ended.
    advance(20s);
    EXPECT_EQ(new_connections(), 0);
}

TEST_F(StartUpCheck, KeepsTheSettingsOpenWhenTheConnectionStarts)
{
    overlays::open_settings(view());
    engine_reports(up_to_date);
    EXPECT_EQ(new_connections(), 1);
    report(session::ClientEvent::Stage{ConnectionStage::Web});
    EXPECT_TRUE(view().shell_overlay.is_open(ShellOverlay::Settings));
}

TEST_F(StartUpCheck, AnOfferDelaysTheConnectionUntilTheDialogIsClosed)
{
    engine_reports(offer);
    // Longer than the startup deadline: once there is an offer, the user decides when to go on.
    advance(20s);
    EXPECT_EQ(buttons(), "LATER / UPDATE NOW");
    EXPECT_EQ(new_connections(), 0);

    window().click("update-secondary");
    // The connection starts once the dialog has faded out.
    advance(300ms);
    EXPECT_EQ(new_connections(), 1);
}

TEST_F(StartUpCheck, TimesOutAfterTwelveSecondsAndThenShowsOnlyAnOffer)
{
    advance(11900ms);
    EXPECT_EQ(new_connections(), 0);
    // 11900 + 100 ms make up the twelve seconds, so the connection starts at the deadline and not
    // before.
    advance(100ms);
    EXPECT_EQ(new_connections(), 1);

    // The check was given up, but its engine may still answer. A late failure is kept quiet, while
    // a late offer is worth a dialog.
    engine_reports(failure);
    EXPECT_FALSE(window().has("update-modal"));
    engine_reports(offer);
    EXPECT_TRUE(window().has("update-modal"));
}

TEST_F(StartUpCheck, IsReusedForAManualCheck)
{
    advance(5s);
    request_update_check(view());
    EXPECT_THAT(commands(), ElementsAre(Check));
    // 5 s + 7 s reach the deadline of the first check: the manual request joins it and neither
    // sends a second `Check` nor gets more time. As the user has asked by now, the timeout is
    // shown.
    advance(7s);
    EXPECT_TRUE(window().shows("The update service did not respond."));
    EXPECT_EQ(new_connections(), 1);
}

TEST_F(UpdateDialogs, ADoubleClickOnTheOfferDoesNotRelaunch)
{
    engine_reports(offer);
    window().click("update-primary");
    window().click("update-primary");
    // The first click makes the engine busy, so the second must not count as another step. A
    // second `Proceed` could otherwise confirm the relaunch.
    EXPECT_THAT(commands(), ElementsAre(Check, Proceed));
}

TEST_F(UpdateDialogs, TryAgainRepeatsAFailedRelaunchWhileTheUpdateIsStaged)
{
    engine_reports(R"({"kind":"ready"})");
    engine_reports(failure);
    // The update is ready despite the failure, so TRY AGAIN sends `Proceed`. After the engine has
    // dismissed it, the same button has to start over with `Check`.
    window().click("update-primary");
    engine_reports(R"({"kind":"dismissed"})");
    window().click("update-primary");
    EXPECT_THAT(commands(), ElementsAre(Check, Proceed, Check));
}

TEST_F(UpdateDialogs, LateProgressDoesNotReopenACancelledDialog)
{
    engine_reports(offer);
    window().click("update-primary");
    window().click("update-secondary");
    // The engine may have sent this before it learned of the cancellation.
    engine_reports(R"({"kind":"downloading","progress":0.3})");
    advance(300ms);
    EXPECT_FALSE(window().has("update-modal"));
}

TEST_F(UpdateDialogs, ShowEachStepFromCheckToRelaunch)
{
    EXPECT_TRUE(window().shows("Checking for updates…") && window().has("ombrivantel-update-stage"));
    EXPECT_THAT(commands(), ElementsAre(Check));

    struct Step {
        char const* event;
        char const* buttons;
        // Empty for steps in which the primary button is disabled; the click must then send
        // nothing.
        std::vector<UpdateCommand> sent_by_primary;
    };
    Step const steps[] = {
        {checking, "CANCEL / CHECKING"},
        {offer, "LATER / UPDATE NOW", {Proceed}},
        {R"({"kind":"downloading","progress":0.3})", "CANCEL / DOWNLOADING"},
        {R"({"kind":"extracting","progress":0.9})", "CANCEL / VERIFYING"},
        {R"({"kind":"ready"})", "LATER / RELAUNCH", {Proceed}},
        {R"({"kind":"installing"})", "CLOSE / INSTALLING"},
    };
    for (auto const& step : steps) {
        SCOPED_TRACE(step.event);
        engine_reports(step.event);
        EXPECT_EQ(buttons(), step.buttons);
        window().click("update-primary");
        EXPECT_EQ(commands(), step.sent_by_primary);
    }

    // Installing has no deadline, and the notes from the offer are still shown although the later
    // events carried none.
    advance(20s);
    EXPECT_TRUE(window().shows("Installing update…") && window().shows("Quicker whispers."));
    engine_reports(R"({"kind":"quit_requested"})");
    EXPECT_TRUE(desktop().has_quit);
}

TEST_F(UpdateDialogs, ReleaseNotesCanBeCopiedUntilTheyAreReplaced)
{
    engine_reports(offer);
    auto const first = window().text_bounds("whispers"), last = window().text_bounds("Fewer");
    window().drag({first.x, first.center().y}, {last.right(), last.center().y});
    // Progress leaves the notes alone, so the selection made before it can still be copied.
    engine_reports(R"({"kind":"downloading","progress":0.3})");
    window().key("ctrl-c");
    // Takes the text out of the clipboard, so that the empty clipboard below proves that the
    // second copy did nothing.
    EXPECT_EQ(std::exchange(desktop().clipboard, ""), "whispers.\nFewer");

    engine_reports(R"({"kind":"error","message":"The download broke off half of the way."})");
    window().key("ctrl-c");
    EXPECT_EQ(desktop().clipboard, "");
}

TEST_F(UpdateDialogs, ClosingDismissesTheUpdateOnceAndIgnoresFurtherClicks)
{
    engine_reports(offer);
    // Enter must neither accept the offer nor reach the games list beneath. Escape then dismisses,
    // and the two clicks fall into the closing fade.
    window().key("enter");
    window().key("escape");
    window().click("update-secondary");
    window().click("update-primary");
    EXPECT_THAT(commands(), ElementsAre(Check, Dismiss));

    advance(20s);
    EXPECT_FALSE(window().has("update-modal"));
    EXPECT_FALSE(view().games.entered) << "Enter reached the games list";
}

TEST_F(UpdateDialogs, UnansweredCheckTimesOutAndCanBeRetried)
{
    engine_reports(checking);
    advance(11s);
    EXPECT_EQ(buttons(), "CANCEL / CHECKING");
    // The check is still open after 11 s and ends within the twelfth.
    advance(1s);
    EXPECT_TRUE(window().shows("The update service did not respond."));
    EXPECT_EQ(buttons(), "CLOSE / TRY AGAIN");
    window().click("update-primary");
    EXPECT_THAT(commands(), ElementsAre(Check, Check));
}

TEST_F(UpdateDialogs, DismissalByTheEngineClosesAnOfferButNotAResult)
{
    // The result comes first and leaves the dialog open for the offer that follows.
    for (auto const& [event, stays] : {std::pair{up_to_date, true}, std::pair{offer, false}}) {
        engine_reports(event);
        engine_reports(R"({"kind":"dismissed"})");
        advance(300ms);
        EXPECT_EQ(window().has("update-modal"), stays) << event;
    }
}

TEST_F(UpdateDialogs, EscapeClosesTheUpdateDialogBeforeTheWarningBelow)
{
    enter();
    show_plain_notice(view(), "STATUS", "Maintenance at ten.");
    // The notice lies below the update dialog, so one Escape may close just the upper of the two.
    window().key("escape");
    advance(300ms);
    EXPECT_FALSE(window().has("update-modal"));
    EXPECT_TRUE(window().has("warning-modal"));
}

TEST(UpdatePreview, ClosesWithoutAnUpdateEngine)
{
    PreviewClient client("OMBRIVANTEL_PREVIEW_UPDATE");
    // There is no engine to answer, so the click leaves the sample notes in place, and closing
    // must not wait for a reply.
    client.window().click("update-primary");
    EXPECT_TRUE(client.window().shows("Markdown renderer preview"));
    client.window().click("update-secondary");
    client.advance(300ms);
    EXPECT_TRUE(client.window().has("games-only"));
}

} // namespace
} // namespace app
