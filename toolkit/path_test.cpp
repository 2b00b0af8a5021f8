#include "toolkit/path.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

TEST(Path, CurvesBendTowardsTheirControlPointsAndFollowEachOther)
{
    auto const wave = Path{{0, 0}}.cubic_to({0, 8}, {8, 8}, {8, 0}).cubic_to({8, -8}, {16, -8}, {16, 0});
    auto const points = wave.placed({100, 50}, 2);

    // Halfway, a curve has covered three quarters of the distance to its control points.
    auto const [highest, lowest] = std::ranges::minmax(points, {}, &Point::y);
    EXPECT_EQ(lowest, (Point{108, 62}));
    EXPECT_EQ(highest, (Point{124, 38}));
    EXPECT_EQ(points.front(), (Point{100, 50}));
    EXPECT_EQ(points.back(), (Point{132, 50}));
    EXPECT_TRUE(std::ranges::is_sorted(points, {}, &Point::x));
}

} // namespace
} // namespace toolkit
