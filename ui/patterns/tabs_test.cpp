/*
 * Checks the widths of tabs, where a dragged tab lands, how its neighbours shift over time, and
 * which tab counts as hovered. Every instant is passed in as an offset from a fixed start, so no
 * test has to wait.
 */
#include "ui/patterns/tabs.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using Widths = std::vector<std::optional<float>>;

Instant const start = Instant{} + 1h;
// The centres rest at 91, 282 and 511, so the first tab passes the others once it has moved by
// more than 191 and 420.
Widths const three_tabs{182, 200, 258};

TabStripState pressed_on(size_t position)
{
    // With the press at 0, the pointer's x is also the distance dragged.
    return {.press = TabStripState::Press{position, 0}};
}

TEST(TabWidth, GrowsWithTheUpperCaseLabelBetweenItsLimits)
{
    EXPECT_EQ(tab_width("", 0), 182);
    EXPECT_FLOAT_EQ(tab_width("Fourteen chars", 0), 211.4f);
    EXPECT_FLOAT_EQ(tab_width("Fourteen chars", 1), 235.7f);
    EXPECT_FLOAT_EQ(tab_width("Große Straße", 0), 211.4f);
    EXPECT_EQ(tab_width(std::string(20, 'x'), 0), 258);
}

TEST(TabStrip, DraggedTabMovesPastTabsWhoseCentreItHasPassed)
{
    struct Case {
        char const* name;
        Widths widths;
        size_t pressed;
        float x;
        std::optional<TabMove> move;
    };
    // A distance of 191 puts the centre exactly on the next one, which does not yet count as
    // passed. In the case with a tab that is not drawn, the centres are 91 and 273, so 183 passes
    // the third tab, and the target skips position 1.
    Case const cases[] = {
        {"below the drag threshold", three_tabs, 0, 3.9f, std::nullopt},
        {"up to the next tab's centre", three_tabs, 0, 191, TabMove{0, 0}},
        {"past the next tab's centre", three_tabs, 0, 192, TabMove{0, 1}},
        {"past two tabs", three_tabs, 0, 421, TabMove{0, 2}},
        {"far to the left", three_tabs, 2, -5000, TabMove{2, 0}},
        {"over a tab that is not drawn", {182, std::nullopt, 182}, 0, 183, TabMove{0, 2}},
        {"the only drawn tab", {182, std::nullopt}, 0, 300, std::nullopt},
        {"a tab that is gone", three_tabs, 3, -300, std::nullopt},
    };
    for (auto const& c : cases) {
        auto strip = pressed_on(c.pressed);
        strip.drag_to(c.x, c.widths, start);
        EXPECT_EQ(strip.finish_drag(), c.move) << c.name;
        EXPECT_FALSE(strip.press || strip.drag || strip.transition) << c.name;
    }
}

TEST(TabStrip, NeighboursMakeWayAndReverseFromTheirCurrentShift)
{
    auto strip = pressed_on(0);
    strip.drag_to(192, three_tabs, start);
    // The target stays the same, so this must not restart the transition. At 80 ms it is halfway
    // through its 160 ms, and the neighbour has moved by half of 182.
    strip.drag_to(200, three_tabs, start + 40ms);
    EXPECT_FLOAT_EQ(strip.shift(1, start + 80ms), -91);
    EXPECT_EQ(strip.shift(2, start + 80ms), 0);
    EXPECT_EQ(strip.shift(9, start + 80ms), 0);

    // Turning back starts a second transition at 80 ms, from -91 to 0. It is halfway at 160 ms,
    // with -45.5, and over at 240 ms.
    strip.drag_to(0, three_tabs, start + 80ms);
    EXPECT_EQ(strip.drag->x, 0);
    EXPECT_FLOAT_EQ(strip.shift(1, start + 160ms), -45.5f);
    EXPECT_TRUE(strip.running(start + 239ms));
    EXPECT_FALSE(strip.running(start + 240ms));
}

TEST(TabStrip, LateLeaveEventKeepsTheNewlyHoveredTab)
{
    std::optional<uint64_t> hovered;
    AnimationTable titles;
    on_tab_hover(hovered, titles, 2, 0, true, start);
    on_tab_hover(hovered, titles, 1, 0, false, start);
    EXPECT_EQ(hovered, 2u);
    on_tab_hover(hovered, titles, 2, 0, false, start);
    EXPECT_EQ(hovered, std::nullopt);
}

} // namespace
} // namespace ui
