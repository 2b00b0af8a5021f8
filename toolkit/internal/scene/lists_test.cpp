/*
 * Tests scrolling lists in a window 100 high by changing the data or the scroll state, running a
 * frame and reading where items end up. The first fixture runs each test on a list of equal items
 * and on a plain scrolling column, which must behave alike. The second uses rows whose heights are
 * known only once measured, and checks that what the user sees stays in place as guesses are
 * corrected.
 */
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

#include <deque>
#include <numeric>

namespace toolkit {
namespace {

constexpr float view_height = 100;

class UniformList : public testing::TestWithParam<bool> {
protected:
    Element view()
    {
        auto const item = [](size_t index) { return div().id({"item", index}).h(20); };
        if (GetParam())
            return uniform_list(scroll, count, 20, item).id("list").pad(10);
        // The same items, padding and scroll state as the list above, but with every item built.
        auto const column = div().col().id("list").pad(10).scroll(scroll);
        for (size_t index = 0; index < count; ++index)
            column.child(item(index));
        return column;
    }

    float top_of(size_t index) const { return window.bounds({"item", index}).y; }

    size_t count = 50;
    Scroll scroll = new_scroll();
    // Declared last because its callback reads `count` and `scroll`, which must be initialised by
    // then.
    TestWindow window{[this](Window&) { return view(); }, 200, view_height};
};

INSTANTIATE_TEST_SUITE_P(AndPlainColumn, UniformList, testing::Bool());

TEST_P(UniformList, ScrollsWithinItsContent)
{
    // 50 items of 20 and padding of 2 * 10 make 1020, less the view of 100.
    EXPECT_EQ(scroll->max_y, 920);
    window.wheel("list", 205);
    // Item 10 lies at 10 + 10 * 20 = 210, less the 205 scrolled.
    EXPECT_EQ(top_of(10), 5);
    window.wheel("list", 5000);
    EXPECT_EQ(top_of(49), 70);
    count = 3;
    window.frame();
    // Three items and the padding need only 80, so the old offset must fall back to 0.
    EXPECT_EQ(top_of(0), 10);
}

TEST_P(UniformList, RevealsItemsAtTheNextLayout)
{
    float const padding = GetParam() ? 10 : 0; // A list also reveals the padding next to the item.
    struct Step {
        size_t index;
        Reveal reveal;
        float top;
    };
    // The steps build on each other: revealing item 20 leaves item 19 in view, so the second step
    // must not scroll.
    for (auto const [index, reveal, top] : {Step{20, Reveal::Nearest, 80 - padding},
                                            {19, Reveal::Nearest, 60 - padding},
                                            {10, Reveal::Nearest, padding},
                                            {30, Reveal::Top, padding},
                                            {30, Reveal::Bottom, 80 - padding}}) {
        scroll->to_item(index, reveal);
        window.frame();
        EXPECT_EQ(top_of(index), top) << index;
    }
    float const before = scroll->y;
    scroll->to_item(999);
    window.frame();
    EXPECT_EQ(scroll->y, before);
}

TEST_P(UniformList, StaysAtItsEndUntilScrolledAway)
{
    scroll->keeps_end = true;
    count = 60;
    scroll->to_end();
    window.frame();
    count = 70;
    window.frame();
    EXPECT_EQ(top_of(69), 70);
    window.wheel("list", -20);
    count = 80;
    window.frame();
    // The last item was at 70 and item 68 at 50. Scrolling up by 20 moved it to 70, where the
    // added items must leave it.
    EXPECT_EQ(top_of(68), 70);
}

/// Rows of 10 to 50 pixels, whose guessed heights are all wrong.
class RowsOfAnyHeight : public testing::Test {
protected:
    static float height_of(uint64_t key) { return 10 + 10 * static_cast<float>(key % 5); }

    static std::deque<uint64_t> first_keys(size_t count)
    {
        std::deque<uint64_t> keys(count);
        std::iota(keys.begin(), keys.end(), 0);
        return keys;
    }

    Element view()
    {
        // Counts the rows built for the latest frame only.
        built = 0;
        auto const item = [this](size_t index) {
            ++built;
            return div().id({"row", keys[index]}).h(height_of(keys[index]));
        };
        return rows(scroll, {keys.size(), [this](size_t index) { return keys[index]; }, item, [] { return 17.f; }})
            .id("list")
            .gap(2);
    }

    Rect row(uint64_t key) const { return window.bounds({"row", key}); }

    uint64_t top_row() const
    {
        // Needs at least one row in the window, as the search result is dereferenced unchecked.
        return *std::ranges::find_if(keys, [this](uint64_t key) { return window.has({"row", key}); });
    }

    std::deque<uint64_t> keys = first_keys(2000);
    size_t built = 0;
    Scroll scroll = new_scroll();
    TestWindow window{[this](Window&) { return view(); }, 200, view_height};
};

TEST_F(RowsOfAnyHeight, StartAndStayAtTheEndAndBuildOnlyVisibleRows)
{
    EXPECT_EQ(row(1999).bottom(), view_height);
    keys.push_back(2000);
    // The count stays 2000, so only the keys show that the rows have changed.
    keys.pop_front();
    window.frame();
    EXPECT_EQ(row(2000).bottom(), view_height);
    // Three rows already fill the view: 10 + 2 + 50 + 2 + 40 = 104.
    EXPECT_LE(built, 5);
    window.resize(150, 60);
    EXPECT_EQ(row(2000).bottom(), 60);
}

TEST_F(RowsOfAnyHeight, ScrollByTheExactWheelDistanceOverUnmeasuredRows)
{
    // Moves up 1200 pixels in all, so new rows with wrong guesses keep coming into view above the
    // watched one.
    for (int turn = 0; turn < 40; ++turn) {
        uint64_t const watched = top_row();
        float const before = row(watched).y;
        window.wheel("list", -30);
        ASSERT_EQ(row(watched).y, before + 30) << turn;
    }
}

TEST_F(RowsOfAnyHeight, KeepTheirPlaceWhileOthersAreAddedAndRemoved)
{
    window.wheel("list", -500);
    uint64_t const watched = top_row();
    Rect const before = row(watched);
    keys.erase(keys.begin(), keys.begin() + 700);
    keys.push_back(2000);
    window.frame();
    EXPECT_EQ(row(watched).y, before.y);
    window.resize(120, view_height);
    EXPECT_EQ(row(watched).y, before.y);

    // Removes the watched row too, so the next one left must take its place.
    keys.erase(keys.begin(), std::ranges::find(keys, watched + 2));
    window.frame();
    EXPECT_EQ(top_row(), watched + 2);
}

TEST_F(RowsOfAnyHeight, ScrollToAnyRowAndToBothEnds)
{
    scroll->to_item(1000, Reveal::Bottom);
    window.frame();
    EXPECT_EQ(row(1000).bottom(), view_height);
    scroll->set_y(0);
    window.frame();
    EXPECT_EQ(row(0).y, 0);
    scroll->to_end();
    window.frame();
    EXPECT_EQ(row(1999).bottom(), view_height);
}

TEST_F(RowsOfAnyHeight, StandAtTheBottomIfTooFewToFillTheView)
{
    // Leaves the end first, so that the list isn't merely following it.
    window.wheel("list", -500);
    keys.clear();
    window.frame();
    EXPECT_EQ(scroll->max_y, 0);
    keys = {5, 6};
    window.frame();
    // Keys 5 and 6 give heights of 10 and 20, and the gap adds 2.
    EXPECT_EQ(row(5).y, view_height - 32);
}

} // namespace
} // namespace toolkit
