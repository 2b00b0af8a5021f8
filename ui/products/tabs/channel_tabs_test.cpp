/*
 * Draws a strip of three tabs in a test window and checks its layout, clicks and scrolling. The
 * tests change the shared `strip`, and the next frame draws a copy of it with listeners attached.
 * These write to `heard` and `overflow`, which the tests compare along with the bounds and texts
 * of the drawn elements.
 */
#include "ui/products/tabs/channel_tabs.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

constexpr std::string_view long_title = "A title that is much too long for its tab";

class Tabs : public testing::Test {
protected:
    Element view()
    {
        // The listeners go on a copy, so a test can change `strip` freely between frames and every
        // tab still reports its events.
        auto drawn = strip;
        drawn.on_add = [this] { heard += "add "; };
        for (auto& tab : drawn.tabs) {
            tab.on_press = [this] { heard += "press "; };
            tab.on_click = [this] { heard += "click "; };
            tab.on_close = [this] { heard += "close "; };
            // Leaving a tab keeps the last value, so moving from one tab to another ends with the
            // overflow of the tab that was entered.
            tab.on_hover = [this](TabHover hover) { overflow = hover.hovered ? hover.overflow : overflow; };
        }
        return div().child(div().h(43).child(drawn.render()));
    }

    Rect tab(uint64_t id) const { return window.bounds({"channel-tab", id}); }
    float add_button_x() const { return window.bounds("add-channel").x; }

    // The tabs are 182, 211 and 258 pixels wide.
    ChannelTabs strip{.tabs = {{0, "General"}, {1, "Fourteen chars"}, {2, long_title}}};
    std::string heard;
    float overflow = -1;
    // Declared last because its callback uses the members above, which have to be constructed
    // before it and destroyed after it.
    TestWindow window{[this](Window&) { return view(); }, 900, 100};
};

TEST_F(Tabs, StandSideBySideBeforeTheAddButton)
{
    EXPECT_EQ(tab(0), (Rect{0, 7, 182, 36}));
    EXPECT_EQ(tab(1).x, 182);
    EXPECT_EQ(tab(2).x, 393);
    // The tabs end at 182 + 211 + 258 = 651, and the divider takes one more pixel.
    EXPECT_EQ(add_button_x(), 652);

    strip.tabs[0].unread = true;
    window.frame();
    // StarCraft II puts the unread mark into the title as a bullet. Gold draws a dot instead,
    // which adds no text.
    EXPECT_EQ(window.read({"channel-tab", 0}), "GENERAL  • | ×");
    strip.style = TabStyle::Gold;
    window.frame();
    EXPECT_EQ(window.read({"channel-tab", 0}), "GENERAL | ×");
    EXPECT_EQ(tab(0).h, 43);
}

TEST_F(Tabs, ClosingTabShrinksInPlaceAndDraggedTabFollowsThePointer)
{
    strip.tabs[0].closing = 0.5f;
    strip.tabs[1].x_shift = 10;
    strip.tabs[2].x_shift = 10;
    strip.tabs[2].drag_x = -20;
    window.frame();
    // Half closed, the tab is 91 wide and centred in its old 182, so it starts at 45.5, which is
    // rounded to 46.
    EXPECT_EQ(tab(0), (Rect{46, 7, 91, 36}));
    EXPECT_EQ(tab(1).x, 101);
    // A dragged tab counts from its resting place at full widths, 393 - 20, and ignores both
    // `x_shift` and the closing tab.
    EXPECT_EQ(tab(2).x, 373);
    EXPECT_EQ(add_button_x(), 561);
}

TEST_F(Tabs, ClosingTabIgnoresClicks)
{
    // Zero progress still counts as closing: the tab has its full size but is already covered
    // against clicks.
    strip.tabs[0].closing = 0;
    window.frame();
    window.click({"close-channel-tab", 0});
    window.click({"channel-tab", 0});
    EXPECT_EQ(heard, "");
}

TEST_F(Tabs, CloseButtonClicksDoNotReachTheTab)
{
    window.click({"close-channel-tab", 1});
    window.click({"channel-tab", 1});
    window.click("add-channel");
    // No "press" comes before "close", since the button stops its press from reaching the tab.
    EXPECT_EQ(heard, "close press click add ");
}

TEST_F(Tabs, ATitleThatOverflowsCanBeScrolledToItsEnd)
{
    window.hover({"channel-tab", 0});
    EXPECT_EQ(overflow, 0);
    window.hover({"channel-tab", 2});
    strip.tabs[2].title_offset = -overflow;
    window.frame();
    EXPECT_NEAR(window.text_bounds("ITS TAB").right(), tab(2).right() - 38, 1.5f);
}

TEST_F(Tabs, OverfullStripScrollsAndFollowsTheSelection)
{
    strip.room = 400;
    strip.tabs[2].selected = true;
    window.frame();
    EXPECT_EQ(strip.right(), 400);
    EXPECT_EQ(window.bounds("add-channel").right(), 400);

    window.wheel("channel-tabs", -5000);
    window.frame();
    EXPECT_EQ(tab(0).x, 0);
    // Unclipped, the third tab would reach from 393 to 651 and so lie under this point.
    window.click(Point{450, 20});
    EXPECT_EQ(heard, "") << "a tab past the strip's end cannot be clicked";

    window.wheel("channel-tabs", 5000);
    std::swap(strip.tabs[1].selected, strip.tabs[2].selected);
    window.frame();
    // The "+" and its divider leave 353 pixels for tabs. The second tab is wider than the offset
    // of 298 leaves visible, so the strip goes back to its left edge at 182.
    EXPECT_EQ(tab(1).x, 0);
}

TEST_F(Tabs, TabScrolledUnderThePointerCanBeClicked)
{
    strip.room = 400;
    window.frame();
    Point const place = window.middle_of({"channel-tab", 0});
    window.move(place);
    window.wheel(place, 200);
    // At an offset of 200 the second tab spans -18 to 193, around the pointer at 91.
    EXPECT_TRUE(tab(1).contains(place));
    window.click(place);
    EXPECT_EQ(heard, "press click ");
}

TEST_F(Tabs, UnreadMarksDoNotPushTheSelectedTabOutOfView)
{
    strip.style = TabStyle::Gold;
    strip.room = 400;
    strip.tabs[2].selected = true;
    window.frame();
    strip.tabs[1].unread = true;
    window.frame();
    EXPECT_TRUE(window.has({"close-channel-tab", 2}));

    window.wheel("channel-tabs", -5000);
    strip.tabs[1].unread = false;
    window.frame();
    // The selected tab was out of view before its place changed, so the strip does not follow it.
    EXPECT_EQ(tab(0).x, 0) << "the user has scrolled the selected tab away";
}

TEST_F(Tabs, OverfullStripFadesAtHiddenTabsAndHidesTheirCloseButtons)
{
    strip.room = 400;
    window.frame();
    EXPECT_EQ(window.bounds("add-channel").right(), 400);
    EXPECT_FALSE(window.has("tabs-hidden-before"));
    EXPECT_TRUE(window.has("tabs-hidden-after"));

    window.wheel("channel-tabs", 150);
    // At an offset of 150 the first tab's title, indented by 38, starts out of view, while the
    // second's starts at 220.
    EXPECT_FALSE(window.has({"close-channel-tab", 0}));
    EXPECT_TRUE(window.has({"close-channel-tab", 1}));
    EXPECT_TRUE(window.has("tabs-hidden-before"));
    EXPECT_EQ(window.bounds("add-channel").right(), 400);
}

} // namespace
} // namespace ui
