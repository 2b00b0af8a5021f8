/*
 * Tests the scrollbar's geometry on its own, then its visibility and dragging in a simulated
 * window. The fixture's list is 208 high with eight rows of 52, so 208 of its 416 remain to scroll
 * while the thumb can travel 100. One pixel of thumb movement thus scrolls by 2.08, and offsets
 * grow negative towards the end.
 */
#include "ui/foundation/scrollbar.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

TEST(ScrollbarLayout, ThumbReflectsVisibleShareAndOffset)
{
    struct Case {
        char const* name;
        float height, max_y, y;
        std::optional<Rect> thumb;
    };
    // The track is the height less 8, and the thumb is at least 25 high. A height of 33 leaves a
    // track of 25, which the thumb fills. In the very long case the visible share alone would give
    // less than 1, so the thumb is 25, and half of the remaining 175 puts it at 4 + 87.5 = 91.5.
    Case const cases[] = {
        {"fits", 208, 0, 0, std::nullopt},
        {"no room to move", 33, 100, 0, std::nullopt},
        {"top", 208, 208, 0, Rect{90, 4, 6, 100}},
        {"beyond the end", 208, 208, -999, Rect{90, 104, 6, 100}},
        {"very long", 208, 100'000, -50'000, Rect{90, 91.5f, 6, 25}},
    };
    for (auto const& c : cases) {
        auto const layout =
            ScrollbarLayout::of({.y = c.y, .height = c.height, .max_y = c.max_y}, {0, 0, 100, c.height});
        EXPECT_EQ(layout ? std::optional(layout->thumb) : std::nullopt, c.thumb) << c.name;
    }
}

class Scrollbar : public testing::Test {
protected:
    Element view()
    {
        auto const list =
            uniform_list(scroll, rows, 52, [this](size_t) { return div().h(52).on_press([this] { ++presses; }); });
        return div().child(attach_scrollbar(list.size(200, 208), scroll, style));
    }

    bool shown() const { return window.has("scrollbar-thumb"); }
    Point thumb() const { return window.bounds("scrollbar-thumb").center(); }

    static constexpr ScrollbarStyle style{rgb(0x110000), rgb(0x220000), rgb(0x330000)};
    static constexpr Point in_list{50, 50}, outside{300, 250};
    Scroll scroll = new_scroll();
    size_t rows = 8;
    int presses = 0;
    // Declared last, so that the members which `view` reads exist before the window and outlive
    // it.
    TestWindow window{[this](Window&) { return view(); }, 400, 300};
};

TEST_F(Scrollbar, HidesASecondAfterItsLastUse)
{
    window.advance(999ms);
    EXPECT_TRUE(shown());
    window.advance(1ms);
    EXPECT_FALSE(shown());
    EXPECT_FALSE(window.wants_frame());

    std::function<void()> const uses[] = {
        [this] { window.move(in_list); },
        [this] { window.wheel(in_list, 30); },
        [this] { ++rows, window.frame(); },
    };
    // The pointer stays in the list after the first use, so merely resting there must not keep the
    // bar visible.
    for (auto const& use : uses) {
        use();
        EXPECT_TRUE(shown());
        window.advance(1s);
        EXPECT_FALSE(shown());
    }
}

TEST_F(Scrollbar, StaysVisibleWhileHovered)
{
    window.advance(900ms);
    window.move(thumb());
    window.advance(5s);
    EXPECT_EQ(window.pixel(thumb()), style.thumb_hovered);

    window.wheel(thumb(), 10);
    EXPECT_EQ(scroll->y, -10);
    window.move(outside);
    window.advance(1s);
    EXPECT_FALSE(shown());
}

TEST_F(Scrollbar, DraggingTheThumbScrollsTheListUpToItsEnds)
{
    auto const grip = thumb();
    window.press(grip);
    window.move({outside.x, grip.y + 25});
    EXPECT_EQ(scroll->y, -52);
    window.advance(5s);
    EXPECT_EQ(window.pixel(thumb()), style.thumb_dragged);

    window.move({outside.x, 299});
    EXPECT_EQ(scroll->y, -208);
    window.move({outside.x, 0});
    window.release({outside.x, 0});
    window.move(outside);
    EXPECT_EQ(scroll->y, 0);
    // The thumb lies over a row, whose listener must not get the press.
    EXPECT_EQ(presses, 0);
}

TEST_F(Scrollbar, ADragEndsWhenNothingIsLeftToScroll)
{
    window.press(thumb());
    // Two rows are 104 high and fit, so the thumb vanishes in mid-drag. If the drag survived, the
    // later move to y = 250 would scroll the list.
    rows = 2;
    window.frame();
    rows = 8;
    window.frame();
    window.move(outside);
    EXPECT_EQ(scroll->y, 0);
}

TEST(Scrollbars, ListsSideBySideHaveSeparateState)
{
    Scroll const left = new_scroll(), right = new_scroll();
    // Both bars have the default id, so only their enclosing boxes keep their states apart.
    auto const list = [](Scroll const& scroll) {
        return attach_scrollbar(div().size(100, 208).scroll(scroll).child(div().h(416)), scroll);
    };
    TestWindow window([&](Window&) { return div().row().child(list(left)).child(list(right)); });
    window.drag({93, 50}, {93, 75});
    EXPECT_EQ(std::pair(left->y, right->y), std::pair(-52.f, 0.f));

    window.move({500, 500});
    window.advance(1s);
    EXPECT_FALSE(window.has("scrollbar-thumb"));
}

} // namespace
} // namespace ui
