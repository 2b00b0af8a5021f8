/*
 * Checks frames as a whole: how animations progress, how long element state lives, and what a
 * frame releases, reuses and requests. The test window's clock moves when a test calls `advance`,
 * so widths and counts can be compared exactly.
 */
#include "toolkit/testing/sample_chat.h"
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

// The width is the progress in percent.
Element growing_bar(Motion motion)
{
    return div().id("bar").h(10).animate("grow", motion, [](Element bar, float progress) { bar.w(100 * progress); });
}

TEST(Animation, PlaysOnceAndAgainAfterTheElementWasAbsentForAFrame)
{
    bool shown = true;
    TestWindow window([&](Window&) {
        return div().child(shown ? growing_bar({200ms, [](float t) { return t * t; }}) : Element());
    });
    // Half of the 200 ms has passed, and the easing squares 0.5 to 0.25.
    window.advance(100ms);
    EXPECT_EQ(window.bounds("bar").w, 25);
    EXPECT_TRUE(window.wants_frame());
    // At 250 ms the progress stops at 1, and no further frame is wanted.
    window.advance(150ms);
    EXPECT_EQ(window.bounds("bar").w, 100);
    EXPECT_FALSE(window.wants_frame());

    // The frame without the bar drops its start time, so the next one begins at 0.
    for (bool const again : {false, true}) {
        shown = again;
        window.frame();
    }
    EXPECT_EQ(window.bounds("bar").w, 0);
}

TEST(Animation, Repeats)
{
    TestWindow window([](Window&) { return div().child(growing_bar({.duration = 200ms, .repeat = true})); });
    // An hour is 18000 full rounds of 200 ms, and the remaining 50 ms are a quarter of a round.
    window.advance(1h + 50ms);
    EXPECT_EQ(window.bounds("bar").w, 25);
}

TEST(ElementState, IsScopedByAncestorsAndDroppedWhenUnused)
{
    std::vector<std::string> owners{"a"};
    TestWindow window([&](Window&) {
        auto const page = div();
        for (std::string const& owner : owners)
            page.child(div().id(owner).child(
                with_bounds([] { return text(std::to_string(++*element_state<int>("frames"))); })));
        return page;
    });
    auto const after_showing = [&](std::vector<std::string> next) {
        owners = std::move(next);
        window.frame();
        return window.read();
    };
    EXPECT_EQ(after_showing({"b", "a"}), "1 | 2");
    // "a" is absent from this frame, which drops its counter, so it restarts at 1 below while "b"
    // goes on to 3.
    EXPECT_EQ(after_showing({"b"}), "2");
    EXPECT_EQ(after_showing({"b", "a"}), "3 | 1");
}

TEST(Frame, ReleasesWhatItsLambdasCaptured)
{
    auto const captured = std::make_shared<int>();
    {
        TestWindow window([&](Window&) { return div().on_click([captured] {}); });
        window.frame();
        // One reference is held here and one by the listener of the current tree; the previous
        // frame's listener has gone.
        EXPECT_EQ(captured.use_count(), 2);
    }
    EXPECT_EQ(captured.use_count(), 1);
}

TEST(Frame, ShapesOnlyNewTextsAndRequestsNoFrameWhenIdle)
{
    SampleChat chat(2000, 800);
    TestWindow window([&](Window&) { return chat.view(); });
    window.click("editor");
    EXPECT_EQ(window.counts().texts_shaped, 0);
    EXPECT_LT(window.counts().nodes, 600);
    // Typing changes one text, and the others keep their shapes from earlier frames.
    window.type("x");
    EXPECT_EQ(window.counts().texts_shaped, 1);
    EXPECT_FALSE(window.wants_frame());
}

TEST(Frame, PrintsAsText)
{
    TestWindow const window([](Window&) {
        return div().col().child(
            div().row().id({"member", 7}).on_click([] {}).child("Mira").child(image(asset("x.png"))));
    });
    // The printed tree starts at the view's own element, not at the scene's root around it.
    EXPECT_EQ(window.tree(), "column\n"
                             "  row #member:7 click\n"
                             "    text \"Mira\"\n"
                             "    image x.png\n");
}

} // namespace
} // namespace toolkit
