#include "ui/patterns/kept_order.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

TEST(KeptOrder, LastsForAsLongAsTheUserPointsAtThePeople)
{
    std::vector<std::string> names{"Bo", "Kit"};
    TestWindow window([&names](Window&) {
        std::vector<KeptRow> rows;
        for (auto const& name : names)
            rows.push_back({number_of(name, "names"), 20, text(name)});
        return div().child(column_of(rows, {"people", "all"}));
    });
    auto aim = window.text_bounds("Kit").center();
    window.move(aim);
    names = {"Abe", "Kit"};
    for (int round = 0; round < 3; ++round) {
        window.advance(50s);
        EXPECT_EQ(window.read(), "Kit | Abe");
        window.move({++aim.x, aim.y});
    }
    window.advance(2min);
    EXPECT_EQ(window.read(), "Abe | Kit") << "the pointer merely rests";

    std::function<void()> const ways_to_aim[] = {[&] { window.move({++aim.x, aim.y}); }, [&] { window.wheel(aim, 1); }};
    for (auto const& take_aim : ways_to_aim) {
        SCOPED_TRACE(&take_aim - ways_to_aim);
        names = {"Abe", "Kit"};
        window.advance(2min);
        take_aim();
        names = {"Abe", "Dot", "Kit"};
        window.frame();
        EXPECT_EQ(window.read(), "Abe | Kit | Dot");
    }
}

} // namespace
} // namespace ui
