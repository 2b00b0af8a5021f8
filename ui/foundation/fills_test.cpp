/*
 * Checks how opacities become alpha bytes and, by reading pixels of a test window, how far the
 * check mark reaches at three values of progress.
 */
#include "ui/foundation/fills.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

TEST(Fills, OpacitiesAreTruncatedToBytes)
{
    // 0.38 · 255 is 96.9, truncated to 96, which is 0x60.
    EXPECT_EQ(rgb_background(rgb(0x33a8f0), 0.38f).to, rgba(0x33a8f060));
    auto const fading = rgb_background(rgb(0x33a8f0), {1.5f, -1});
    EXPECT_EQ(fading.from, rgba(0x33a8f0ff));
    EXPECT_EQ(fading.to, rgba(0x33a8f000));
}

TEST(Fills, CheckMarkIsDrawnFromItsLeftEnd)
{
    constexpr Color ground = rgb(0x000000), ink = rgb(0xffffff);
    // The padding moves the tick by 10 pixels, so these are (4, 8) and (9, 4) in its box, one on
    // each stroke.
    constexpr Point down_stroke{14, 18}, up_stroke{19, 14};
    // The view captures this by reference, so a new value shows in the next frame. At 0.02 nothing
    // is drawn yet.
    float progress = 0.02f;
    TestWindow window(
        [&](Window&) {
            auto const tick =
                canvas([=](Painter& painter, Rect box) { paint_check_mark(painter, box, progress, ink); });
            return div().bg(ground).pad(10).child(tick.size(15, 15));
        },
        40, 40);
    EXPECT_EQ(window.pixel(down_stroke), ground);

    progress = 0.5f;
    window.frame();
    EXPECT_NE(window.pixel(down_stroke), ground);
    EXPECT_EQ(window.pixel(up_stroke), ground);

    progress = 1;
    window.frame();
    EXPECT_NE(window.pixel(up_stroke), ground);
}

} // namespace
} // namespace ui
