/*
 * Checks the timing of the design board: how long a state stays, and how input changes that.
 */
#include "app/testing/test_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::HasSubstr;

TEST(DesignBoard, StepsAutomaticallyAndNeedsNoFramesInBetween)
{
    PreviewClient client("OMBRIVANTEL_PREVIEW_GAMES", {{"OMBRIVANTEL_PREVIEW_UPDATE", ""}});
    auto& window = client.window();
    // A state lasts 2600 ms, so this stops one millisecond short of the first step. The animation
    // has long settled by then, hence no frame is wanted.
    client.advance(2599ms);
    EXPECT_THAT(window.read("games-hero"), HasSubstr("IDLE | 1 / 6"));
    EXPECT_FALSE(window.wants_frame());
    EXPECT_FALSE(window.has("update-modal"));
    client.advance(1ms);
    EXPECT_THAT(window.read("games-hero"), HasSubstr("HOVER / FOCUSED | 2 / 6"));
}

TEST(DesignBoard, ClicksAndKeysStepAtOnceAndRestartTheWait)
{
    PreviewClient client("OMBRIVANTEL_PREVIEW_GAMES");
    auto& window = client.window();
    client.advance(2s);
    window.click("games-hero");
    window.type("abc");
    window.key("escape");
    // Scrolls down to bring the lower section within reach of the click.
    window.wheel("games-hero", 10'000);
    window.click("games-together");
    // Two seconds had already passed before the first click, so lasting another 2599 ms proves
    // that the wait began anew. The final millisecond wraps from the last state to the first.
    client.advance(2599ms);
    EXPECT_EQ(client.view().games.preview_state, ui::GameCardState::Unreachable);
    client.advance(1ms);
    EXPECT_EQ(client.view().games.preview_state, ui::GameCardState::Idle);
}

} // namespace
} // namespace app
