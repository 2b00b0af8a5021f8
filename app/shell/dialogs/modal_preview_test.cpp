/*
 * Drives the preview page with clicks and keys, and checks both the settings they change and
 * whether the animation runs again.
 */
#include "app/testing/test_client.h"

#include <gtest/gtest.h>

namespace app {
namespace {

TEST(ModalPreviewPage, KeysAndButtonsChangeTheSampleAndRestartItsAnimation)
{
    // Both previews are requested, and the modal's must win.
    PreviewClient client("OMBRIVANTEL_PREVIEW_MODAL", {{"OMBRIVANTEL_PREVIEW_GAMES", ""}});
    auto& window = client.window();
    auto const& preview = client.view().modal_preview;
    EXPECT_FALSE(window.has("games-screen"));

    window.click("modal-preview-close");
    EXPECT_TRUE(preview.closing);
    window.key("3");
    EXPECT_EQ(preview.variant, ProductKind::Warcraft3);
    EXPECT_FALSE(preview.closing);

    window.click("modal-preview-alarm");
    window.advance(1s);
    window.click("alarm-quit");
    EXPECT_TRUE(preview.closing);

    // R turns on reduced motion and O opens the sample again, so just a short fade is left to wait
    // for.
    window.type("ro");
    window.advance(150ms);
    EXPECT_FALSE(window.wants_frame()) << "the fade is over";
    window.key("q");
    EXPECT_FALSE(window.wants_frame());
    // The sample is already open, so the new frame comes from the restart alone.
    window.key("enter");
    EXPECT_TRUE(window.wants_frame());
}

} // namespace
} // namespace app
