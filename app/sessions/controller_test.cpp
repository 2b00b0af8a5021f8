#include "app/sessions/controller.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/sessions/deadlines.h"
#include "app/sessions/frame_clock.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;

struct Controller : testing::Test, ScriptedClient {
    void send_line() { worker().send(ClientEvent::StatusLine{"news"}); }
    std::size_t lines() { return selected_tab().transcript.entries.size(); }
};

TEST_F(Controller, HandlesTheFirstEventAtOnceAndBatchesTheNext)
{
    advance(1s);
    send_line();
    desktop().settle();
    EXPECT_EQ(lines(), 1);

    send_line();
    send_line();
    advance(49ms);
    EXPECT_EQ(lines(), 1);
    advance(1ms);
    EXPECT_EQ(lines(), 3);
}

TEST_F(Controller, NeedsNoTicksOrFramesWhenIdle)
{
    connect();
    enter();
    advance(3s);
    EXPECT_FALSE(next_deadline(view()));
    EXPECT_FALSE(window().wants_frame());

    worker().send(ClientEvent::Sc2Chat{sc2::chat::NoChange{}});
    EXPECT_FALSE(controller_tick(view()));
}

TEST_F(Controller, PendingTickIsDroppedWhenTheClientEnds)
{
    send_line();
    restart();
    advance(1s);
    EXPECT_EQ(lines(), 0);
}

TEST_F(Controller, TheProgressBarNeverJumpsAfterAPause)
{
    report(ClientEvent::Stage{ConnectionStage::Game});
    auto const& status = view().sc2_session().status;
    auto now = view().now() + 5s;
    advance_frame(view(), now);
    EXPECT_NEAR(status.progress_shown, 0.5f * 0.696f, 0.001f);

    for (int frame = 0; frame < 600; ++frame)
        advance_frame(view(), now += 16ms);
    EXPECT_NEAR(status.progress_shown, 0.65f, 0.003f);
}

TEST(ConnectionModal, ClosesAfterADelayEvenWithoutFrames)
{
    ScriptedClient client(Environment::Variables{{"OMBRIVANTEL_LEGACY_CONNECT", ""}});
    client.connect();
    client.advance(800ms);
    EXPECT_FALSE(client.view().sc2_session().status.modal_closing());
    client.advance(200ms);
    EXPECT_TRUE(client.view().sc2_session().status.modal_closing());
    EXPECT_TRUE(client.view().sc2_session().status.connection_modal_open);
    client.advance(200ms);
    EXPECT_FALSE(client.view().sc2_session().status.connection_modal_open);
}

TEST_F(Controller, ADeferredConnectionStartsOnceWhenTheUpdateDialogHasClosed)
{
    report(ClientEvent::Failed{"not yet"});
    worker().take<SessionCommand::Connect>();
    view().active_product = ProductKind::Warcraft3;
    auto const closed = view().now() + 260ms;
    view().update_dialog.close_at = closed;
    view().update_dialog.deferred_connection = true;

    advance_frame(view(), closed - 1ms);
    EXPECT_EQ(worker().take<SessionCommand::Connect>().size(), 0);
    advance_frame(view(), closed);
    EXPECT_EQ(worker().take<SessionCommand::Connect>().size(), 1);

    report(ClientEvent::Failed{"again"});
    view().update_dialog.close_at = closed;
    advance_frame(view(), closed);
    EXPECT_EQ(worker().take<SessionCommand::Connect>().size(), 0);
}

TEST(Preview, StartsWithAnyPreviewVariableEvenIfEmpty)
{
    struct Case {
        char const* name;
        GamesScreenKind screen;
        std::vector<std::string> tabs;
    };
    Case const cases[] = {
        {"OMBRIVANTEL_PREVIEW_TOAST", GamesScreenKind::GamesList, {"General"}},
        {"OMBRIVANTEL_PREVIEW_UPDATE", GamesScreenKind::GamesList, {"General"}},
        {"OMBRIVANTEL_PREVIEW_JOIN", GamesScreenKind::GamesList, {"General", "Party"}},
        {"OMBRIVANTEL_PREVIEW_GAMES", GamesScreenKind::DesignBoard, {"General"}},
        {"OMBRIVANTEL_PREVIEW_PICKER", GamesScreenKind::GamesList, {"General"}},
        {"OMBRIVANTEL_PREVIEW_MODAL", GamesScreenKind::ProductShell, {"General"}},
        {"OMBRIVANTEL_PREVIEW_SCR_SOCIAL", GamesScreenKind::ProductShell, {"General"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        PreviewClient client(c.name, {{"OMBRIVANTEL_PREVIEW_OWNED", " s1 ,,W3"}});
        EXPECT_FALSE(client.view().sc2_session().worker);
        EXPECT_EQ(client.view().games.screen, c.screen);
        EXPECT_EQ(tab_titles(client.sc2_ui()), c.tabs);
        EXPECT_EQ(client.view().games.selected, ProductKind::Remastered);
    }
}

} // namespace
} // namespace app
