/*
 * Checks the easing functions and the title scrolls at chosen instants. Nothing waits, because the
 * tests pass in their own times; the expected offsets follow from the scroll speed of 55 pixels
 * per second.
 */
#include "ui/foundation/animation_table.h"
#include "ui/foundation/easing.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

Instant const start = Instant{} + 1h;

TEST(Easing, EaseOutWaitsForItsDelayThenRisesSteeply)
{
    struct Case {
        char const* name;
        Duration elapsed, duration;
        float progress;
    };
    constexpr Duration delay = 100ms;
    // With no duration, progress steps from 0 to 1 exactly at the delay.
    constexpr Case cases[] = {
        {"before the delay", 99ms, 0ms, 0},  {"at the delay", 100ms, 400ms, 0}, {"no duration", 100ms, 0ms, 1},
        {"a quarter", 200ms, 400ms, 0.826f}, {"half", 300ms, 400ms, 0.972f},    {"long over", 1h, 400ms, 1},
    };
    for (auto const& c : cases)
        EXPECT_NEAR(ease_out_progress(c.elapsed, delay, c.duration), c.progress, 0.001f) << c.name;
}

TEST(Easing, ProgressStaysBetweenZeroAndOne)
{
    EXPECT_EQ(eased_progress(start, start - 1s, 240ms), 0);
    // 60 of 240 ms is a share of 0.25, eased to 2 · 0.25² = 0.125. At 0.75 the curve's second half
    // gives 1 - 0.5² / 2 = 0.875.
    EXPECT_FLOAT_EQ(eased_progress(start, start + 60ms, 240ms), 0.125f);
    EXPECT_FLOAT_EQ(eased_progress(start, start + 180ms, 240ms), 0.875f);
    EXPECT_EQ(eased_progress(start, start + 1s, 240ms), 1);
}

TEST(AnimationTable, TitleScrollReversesFromItsCurrentOffset)
{
    AnimationTable titles;
    // 110 pixels take 2 s, so the title is halfway after 1 s.
    titles.animate_to(7, true, 110, start);
    EXPECT_FLOAT_EQ(titles.value(7, start + 1s), -55);
    EXPECT_FLOAT_EQ(titles.value(7, start + 2s), -110);

    // The way back is only 55 pixels, so it takes 1 s.
    titles.animate_to(7, false, 110, start + 1s);
    EXPECT_FLOAT_EQ(titles.value(7, start + 1500ms), -27.5f);
    EXPECT_TRUE(titles.running(start + 1999ms));
    EXPECT_FALSE(titles.running(start + 2s));
    EXPECT_EQ(titles.value(7, start + 2s), 0);
}

TEST(AnimationTable, FittingAndBrieflyHoveredTitlesDoNotScroll)
{
    AnimationTable titles;
    titles.animate_to(1, true, 0, start);
    titles.animate_to(2, true, 110, start);
    // At the same instant title 2 is still at 0, so this replaces its scroll with one of zero
    // duration.
    titles.animate_to(2, false, 110, start);
    EXPECT_FALSE(titles.running(start));
    EXPECT_EQ(titles.value(2, start + 1s), 0);
}

TEST(AnimationTable, PruneRemovesOnlyTitlesThatHaveScrolledBack)
{
    AnimationTable titles;
    titles.animate_to(1, true, 2, start);
    titles.animate_to(2, true, 2, start);
    // Title 2 has reached -2 by now and is back at 0 after another 120 ms. Title 1 rests at -2, so
    // its entry must stay.
    titles.animate_to(2, false, 2, start + 1s);

    titles.prune(start + 1119ms);
    EXPECT_EQ(titles.size(), 2u) << "the shortest scroll takes 120 ms";
    titles.prune(start + 1120ms);
    EXPECT_EQ(titles.size(), 1u);
    EXPECT_EQ(titles.value(1, start + 1h), -2);
}

} // namespace
} // namespace ui
