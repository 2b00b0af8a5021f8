/*
 * Renders both kinds of membership row in a test window and compares the text that can be read
 * there, with " | " between the pieces. The digest test also changes `expansion` between frames
 * and clicks through the pages of the longer list.
 */
#include "ui/products/sc2/membership_rows.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui::sc2 {
namespace {

using namespace toolkit;

std::vector<Sc2RosterEntry> people(size_t count)
{
    std::vector<Sc2RosterEntry> all;
    for (size_t index = 0; index < count; ++index)
        all.push_back({.name = "P" + std::to_string(index)});
    return all;
}

MembershipNotice notice()
{
    // Even an empty listener counts as set, which is enough to bring up "SHOW" and "HIDE".
    return {.id = "notice", .time = "9:41 PM", .channel = "General", .on_toggle = [] {}};
}

TEST(MembershipRow, TextDependsOnDirectionCountAndExpansion)
{
    struct Case {
        size_t count;
        bool left, expanded;
        char const* words;
    };
    constexpr Case cases[] = {
        {1, false, false, "P0 | joined"},
        {3, false, false, "P0 | and 2 others joined | SHOW"},
        {3, false, true, "P0 | P1 | P2 | joined | HIDE"},
        {3, true, true, "P0 | and 2 others left the channel"},
        {0, true, false, "Someone | left the channel"},
    };
    for (auto const& c : cases) {
        auto const members = people(c.count);
        TestWindow window([&](Window&) { return MembershipRow{notice(), members, c.left, c.expanded}.render(); });
        EXPECT_EQ(window.read(), std::string("[9:41 PM] | ") + c.words);
    }
}

TEST(DigestRow, ExpandsIntoPagedListsThatWrapAround)
{
    auto const joined = people(12), left = people(2);
    // Created outside the render callback, so the offsets survive from frame to frame.
    auto const joined_scroll = new_scroll(), left_scroll = new_scroll();
    float expansion = 0;
    TestWindow window([&](Window&) {
        return div().child(DigestRow{notice(), joined, left, expansion, joined_scroll, left_scroll}.render());
    });
    EXPECT_EQ(window.read(), "[9:41 PM] | 12 joined | · | 2 left | SHOW");

    expansion = 0.5f;
    window.frame();
    // Twelve names need a "more" line: (110 + 22) * 0.5 = 66.
    EXPECT_EQ(window.bounds("digest-panel").h, 66);
    expansion = 1;
    window.frame();
    EXPECT_EQ(window.read("left-column"), "P0 | P1");

    // The last page stops at 110 - 12 * 22 = -154, and the next click returns to the top.
    for (float const offset : {-110, -154, 0}) {
        window.click_text("+ 7 more");
        EXPECT_EQ(joined_scroll->y, offset);
    }
}

} // namespace
} // namespace ui::sc2
