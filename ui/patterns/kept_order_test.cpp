/*
 * Drives a drawn list of names with pointer events and a clock moved by hand, to check when its
 * rows hold their places and when they return to sorted order.
 */
#include "ui/patterns/kept_order.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

TEST(KeptOrder, KeepsRowsInPlaceWhileTheUserPointsAtTheList)
{
    std::vector<std::string> names{"Bo", "Kit"};
    TestWindow window([&names](Window&) {
        std::vector<KeptRow> rows;
        for (auto const& name : names)
            rows.push_back({row_id_of(name, "names"), 20, text(name)});
        return div().child(column_of(rows, {"people", "all"}));
    });
    auto at = window.text_bounds("Kit").center();
    window.move(at);
    names = {"Abe", "Kit"};
    // The rounds add up to 150 s, but a move comes every 50 s, so the pointer never rests for the
    // full minute.
    for (int round = 0; round < 3; ++round) {
        window.advance(50s);
        EXPECT_EQ(window.read(), "Kit | Abe");
        window.move({++at.x, at.y});
    }
    window.advance(2min);
    EXPECT_EQ(window.read(), "Abe | Kit") << "the pointer has rested for too long";

    std::function<void()> const ways_to_point[] = {[&] { window.move({++at.x, at.y}); }, [&] { window.wheel(at, 1); }};
    for (auto const& point : ways_to_point) {
        SCOPED_TRACE(&point - ways_to_point);
        names = {"Abe", "Kit"};
        window.advance(2min);
        // The rows are back in sorted order by now, so only this move or wheel step can make Dot
        // go to the end instead of between Abe and Kit.
        point();
        names = {"Abe", "Dot", "Kit"};
        window.frame();
        EXPECT_EQ(window.read(), "Abe | Kit | Dot");
    }
}

} // namespace
} // namespace ui
