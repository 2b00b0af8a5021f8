/*
 * Drives a test window with made-up pointer input and checks which listeners ran and in what
 * order, or which look, cursor, scroll offset or tooltip resulted. Each test hands `show` a
 * function that builds the elements. The window calls that function again for a new frame, so a
 * test changes a captured variable and calls `frame` to swap elements under a resting pointer.
 * Listeners leave notes in the journal, and `take` returns those written since the last `take`.
 */
#include "toolkit/testing/journal.h"
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

// The centres of two boxes of 100 by 100 that together fill the window of 200 by 100.
constexpr Point left_half{50, 50}, right_half{150, 50};
constexpr Color red = rgb(0xff0000), green = rgb(0x00ff00), blue = rgb(0x0000ff), white = rgb(0xffffff);

// Absolute, so that it overlaps a sibling that covers the window instead of being laid out beside
// it.
Element on_left()
{
    return div().absolute().left(0).top(0).size(100, 100);
}
Element on_right()
{
    // The later `left` replaces the 0 set by `on_left`, so the box spans x from 100 to 200.
    return on_left().left(100);
}

class Pointing : public testing::Test {
protected:
    // Draws at once, so that the events that follow meet the new elements.
    void show(std::function<Element()> view)
    {
        view_ = std::move(view);
        window.frame();
    }

    // Members are destroyed in reverse order, so the view and the journal outlive the window whose
    // elements use them.
    std::function<Element()> view_ = div;
    Journal journal;
    TestWindow window{[this](Window&) { return view_(); }, 200, 100};
};

TEST_F(Pointing, APressGoesToCaptureListenersThenToTheOthersFrontToBack)
{
    show([this] {
        return div()
            .capture(Event::Press, journal.notes("capture"))
            .on_press(journal.notes("root"))
            .child(div().cover().on_press(journal.notes("behind")))
            .child(on_left().on_press(journal.notes("left")).on(Event::Press, journal.notes("outside"), Where::Outside))
            .child(on_right().on_press(journal.stops("right")));
    });
    // This press is inside the left box, so its `Where::Outside` listener stays silent.
    window.click(left_half);
    EXPECT_EQ(journal.take(), "capture left behind root");
    // The right box stops the press, so "behind" and "root" don't hear it, but the outside
    // listener of the left box still does.
    window.click(right_half);
    EXPECT_EQ(journal.take(), "capture right outside");
    // `on_press` ignores the right button, while a capture listener for `Event::Press` hears it.
    window.press(left_half, Button::Right);
    EXPECT_EQ(journal.take(), "capture");
}

TEST_F(Pointing, AClickIsPressAndReleaseOnOneElement)
{
    show([this] {
        return div()
            .on_click(journal.notes("root"))
            .child(
                on_left().on_click([this](Event const& click) { journal.add("left" + std::to_string(click.clicks)); }))
            .child(on_right().on_press(journal.stops("press")).on_click(journal.notes("right")));
    });
    // The second click of a double click is reported with a count of 2, and the root hears both
    // clicks.
    window.click(left_half, 2);
    EXPECT_EQ(journal.take(), "left1 root left2 root");
    // The press is on the left box and the release on the right one, so the root is the one
    // element that got both.
    window.drag(left_half, right_half);
    EXPECT_EQ(journal.take(), "root");
    // The right box stops the press before it reaches the root, so the root counts as not pressed.
    window.click(right_half);
    EXPECT_EQ(journal.take(), "press right") << "an element that got no press gets no click";
}

TEST_F(Pointing, ARowThatTakesAnothersPlaceIsNotClicked)
{
    uint64_t shown = 1;
    show([&] { return div().child(on_left().id({"row", shown}).on_click(journal.notes("click"))); });
    window.press(left_half);
    // The key of a node with an id is made from that id, so row 2 is another element than the
    // pressed row 1, although it lies in the same place.
    shown = 2;
    window.frame();
    window.release(left_half);
    EXPECT_EQ(journal.take(), "");
}

TEST_F(Pointing, AClickReportsWhetherTheElementHasJustSlippedUnderThePointer)
{
    uint64_t shown = 1;
    auto const tell = [this](Event const& click) { journal.add(click.slipped ? "slipped" : "aimed"); };
    show([&] { return div().child(on_left().id({"row", shown}).on_click(tell)); });
    window.click(left_half);
    shown = 2;
    window.frame();
    // The pointer hasn't moved since row 2 took the place of row 1, so this click may have been
    // meant for row 1. The next click moves by one pixel first, which is enough to count as
    // aiming.
    window.click(left_half);
    window.click({left_half.x + 1, left_half.y});
    EXPECT_EQ(journal.take(), "aimed slipped aimed");

    shown = 3;
    window.frame();
    window.advance(300ms);
    // The pointer already rests at this position, so the 300 ms alone make the difference.
    window.click({left_half.x + 1, left_half.y});
    EXPECT_EQ(journal.take(), "aimed") << "the user has had time to see the new row";
}

TEST_F(Pointing, AClickOnAnElementScrolledToThePointerCountsAsAimed)
{
    Scroll const scroll = new_scroll();
    uint64_t first = 0;
    bool covered = false;
    auto const tell = [this](Event const& click) { journal.add(click.slipped ? "slipped" : "aimed"); };
    show([&] {
        auto const list = div().cover().scroll(scroll);
        for (uint64_t row = first; row < first + 10; ++row)
            list.child(div().h(50).id({"row", row}).on_click(tell));
        auto const card = on_left().occlude(Occlusion::AllButWheel).on_click(tell);
        return div().child(list).child(covered ? card : Element());
    });
    window.move(left_half);
    // Scrolls by more than the row height of 50. At y 50 the pointer was over row 1; with the list
    // 60 higher it is over row 2.
    window.wheel(left_half, 60);
    window.click(left_half);
    EXPECT_EQ(journal.take(), "aimed");

    // Removing the first row moves the others up without any scrolling, so row 3 replaces row 2
    // under the pointer.
    ++first;
    window.frame();
    window.click(left_half);
    EXPECT_EQ(journal.take(), "slipped") << "a row has gone";
    window.wheel(left_half, -60);
    window.click(left_half);
    EXPECT_EQ(journal.take(), "aimed");

    // The card lets the wheel through to the list. The card itself doesn't move, so this wheel
    // event mustn't make it count as aimed at.
    covered = true;
    window.frame();
    window.wheel(left_half, 60);
    window.click(left_half);
    EXPECT_EQ(journal.take(), "slipped") << "the wheel has scrolled only the list behind the card";
}

TEST_F(Pointing, NoEventReachesAnOutdatedTree)
{
    bool there = true;
    show([&] { return div().child(there ? on_left().on_press(journal.notes("press")) : Element()); });
    window.move(left_half);
    there = false;
    // Asks for a frame without drawing it, unlike `window.frame()`. The old box is therefore still
    // in the tree when the press arrives, and the scene has to redraw first.
    request_frame();
    window.press(left_half);
    EXPECT_EQ(journal.take(), "");
}

TEST_F(Pointing, HoverCoversChildrenAndEndsAtClipsAndOccluders)
{
    bool clips = false, covered = false;
    show([&] {
        auto const parent = on_left()
                                .on_hover([this](bool over) { journal.add(over ? "in" : "out"); })
                                .child(on_right().cursor(Cursor::Hand));
        return div().child(clips ? parent.clip() : parent).child(covered ? on_left().occlude() : Element());
    });
    // The right box is a child that lies outside the bounds of its parent, yet hovering it also
    // hovers the parent.
    window.move(right_half);
    EXPECT_EQ(journal.take(), "in");
    EXPECT_EQ(window.cursor(), Cursor::Hand);
    // Clipping cuts off the child at x 100, so the hover ends although the pointer rests.
    clips = true;
    window.frame();
    EXPECT_EQ(journal.take(), "out");
    window.move(left_half);
    covered = true;
    window.frame();
    EXPECT_EQ(journal.take(), "in out");
}

TEST_F(Pointing, GroupHoverAndPressedLooksApplyInThisOrder)
{
    show([] {
        return div().group("all").child(on_left()
                                            .bg(white)
                                            .border(4, white)
                                            .group_hover("all", [](Refinement look) { look.bg(red); })
                                            .hover([](Refinement look) { look.bg(green).border_color(red); })
                                            .pressed([](Refinement look) { look.bg(blue); }));
    });
    EXPECT_EQ(window.pixel(left_half), white);
    // This point is in the group but not in the box, so just the group look applies.
    window.move(right_half);
    EXPECT_EQ(window.pixel(left_half), red);
    window.move(left_half);
    EXPECT_EQ(window.pixel(left_half), green);
    window.press(left_half);
    EXPECT_EQ(window.pixel(left_half), blue);
    // This pixel is in the border, which is 4 wide. The pressed look sets no border colour, so the
    // one from the hover look remains: the looks are laid over each other rather than exchanged.
    EXPECT_EQ(window.pixel({1, 50}), red);
    window.release(left_half);
    EXPECT_EQ(window.pixel(left_half), green);
}

TEST_F(Pointing, ADragCarriesItsPayloadHoldsItsCursorAndIsNoClick)
{
    show([this] {
        return div()
            .on_click(journal.notes("click"))
            .child(
                on_left().drag(7).cursor(Cursor::ResizeX).on(Event::Release, journal.notes("release"), Where::Anywhere))
            .child(on_right()
                       .cursor(Cursor::Hand)
                       .on(Event::Drag, journal.notes("over"))
                       .on(Event::Drop,
                           [this](Event const& drop) { journal.add("drop" + std::to_string(drop.payload)); }));
    });
    window.press(left_half);
    window.move(right_half);
    // The cursor of the pressed element holds for the whole drag, even over an element with its
    // own cursor.
    EXPECT_EQ(window.cursor(), Cursor::ResizeX);
    // The root was under both the press and the release, but hears no click because a drag took
    // place.
    window.release(right_half);
    EXPECT_EQ(journal.take(), "over drop7 release");
    EXPECT_EQ(window.cursor(), Cursor::Hand);
    window.drag(left_half, {52, 51});
    EXPECT_EQ(journal.take(), "release click") << "a move below the threshold is no drag";
}

TEST_F(Pointing, TheWheelScrollsTheInnermostScrollableBoxEvenBehindAScrollbar)
{
    Scroll const outer = new_scroll(), inner = new_scroll();
    float inner_content = 300;
    show([&] {
        return div()
            .on_press(journal.notes("press"))
            .child(div().cover().scroll(outer).child(
                div().h(500).child(div().h(100).scroll(inner).child(div().h(inner_content)))))
            .child(on_right().occlude(Occlusion::AllButWheel));
    });
    window.click(right_half);
    EXPECT_EQ(journal.take(), "");
    // The box on the right blocks presses but lets the wheel through to the inner list.
    window.wheel(right_half, 30);
    EXPECT_EQ(std::pair(outer->y, inner->y), std::pair(0.f, -30.f));
    // Content of 50 fits into the inner box of 100, which then has nothing to scroll. Its offset
    // returns to 0 and the wheel moves the outer box.
    inner_content = 50;
    window.frame();
    window.wheel(left_half, 30);
    EXPECT_EQ(std::pair(outer->y, inner->y), std::pair(-30.f, 0.f));
}

TEST_F(Pointing, ATooltipOpensAfterADelayInsideTheWindowAndClosesOnAPress)
{
    show([] { return div().child(on_right().tooltip([] { return div().size(80, 40); })); });
    window.move({190, 90});
    window.advance(400ms);
    // Moving within the element restarts the delay: 800 ms after the first move there is still no
    // tooltip, and it opens 500 ms after the second.
    window.move({191, 90});
    window.advance(400ms);
    EXPECT_FALSE(window.has("tooltip"));
    window.advance(100ms);
    // From x 191, y 90, a box of 80 by 40 would stick out of the window if it opened to the lower
    // right. It is inside if cutting it to the viewport changes nothing.
    Rect const tooltip = window.bounds("tooltip");
    EXPECT_EQ(tooltip.intersection(window.window().viewport()), tooltip);

    window.click(right_half);
    window.advance(2s);
    EXPECT_FALSE(window.has("tooltip"));
    // After a press the tooltip stays away while the pointer rests, until the pointer has left the
    // element and come back.
    window.move(left_half);
    window.move(right_half);
    window.advance(500ms);
    EXPECT_TRUE(window.has("tooltip"));
}

TEST_F(Pointing, ATooltipDoesNotOpenForAnElementThatMovesUnderThePointer)
{
    uint64_t row = 1;
    show([&row] { return div().child(on_right().id({"row", row}).tooltip([] { return div().size(80, 40); })); });
    window.move(right_half);
    window.advance(500ms);
    EXPECT_TRUE(window.has("tooltip"));
    // The new row has another key, so the open tooltip closes, and none opens for the new row
    // until the pointer moves.
    ++row;
    window.frame();
    window.advance(2s);
    EXPECT_FALSE(window.has("tooltip"));
    window.move({right_half.x + 1, right_half.y});
    window.advance(500ms);
    EXPECT_TRUE(window.has("tooltip"));
}

TEST_F(Pointing, AnOccluderHidesEventsButNotTheHoverFromItsAncestors)
{
    show([this] {
        return div()
            .on_hover([this](bool over) { journal.add(over ? "in" : "out"); })
            .on_press(journal.notes("press"))
            .child(on_right().occlude());
    });
    window.move(left_half);
    // The root stays hovered, so there is no "out", but it gets no press, although it is an
    // ancestor of the occluder.
    window.click(right_half);
    EXPECT_EQ(journal.take(), "in");
}

} // namespace
} // namespace toolkit
