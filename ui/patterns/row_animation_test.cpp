/*
 * Checks the comparison of two lists, the merged order of drawing, and the number of changes at
 * which an animation gives way to a reset.
 */
#include "ui/patterns/row_animation.h"

#include <gtest/gtest.h>
#include <numeric>

namespace ui {
namespace {

using Ids = std::vector<RowId>;

Ids first_rows(size_t count)
{
    Ids ids(count);
    std::iota(ids.begin(), ids.end(), 1);
    return ids;
}

/// The drawn rows, with "+" before those that enter and "-" before those that leave.
std::string drawn(Ids const& previous, Ids const& current)
{
    std::string rows;
    // The two lists must differ, because `between` returns none for equal ones and there would be
    // nothing to merge.
    for (auto const [id, phase, index] : RowAnimation::between(previous, current)->merged_rows(current)) {
        EXPECT_EQ((phase == RowPhase::Leaving ? previous : current).at(index), id);
        rows += (phase == RowPhase::Entering ? " +" : phase == RowPhase::Leaving ? " -" : " ") + std::to_string(id);
    }
    // Each row added its own leading space, and the first one is cut off here.
    return rows.substr(1);
}

TEST(RowDiff, ListsLeavingAndEnteringRowsUnlessTheOrderChanged)
{
    struct Case {
        Ids previous, current;
        std::optional<RowDiff> diff;
    };
    // In the third case 2 and 4 leave from positions 1 and 3, and 9 enters at 1. The ids of the
    // fourth agree in their low 32 bits, but have to count as two different rows.
    Case const cases[] = {
        {{1, 2}, {1, 2}, RowDiff{}},
        {{}, {5, 6}, RowDiff{{}, {0, 1}}},
        {{1, 2, 3, 4}, {1, 9, 3}, RowDiff{{1, 3}, {1}}},
        {{1}, {1 + (RowId{1} << 32)}, RowDiff{{0}, {0}}},
        {{1, 2}, {2, 1}, std::nullopt},
        {{1, 1}, {1}, std::nullopt},
    };
    for (auto const& c : cases)
        EXPECT_EQ(RowDiff::between(c.previous, c.current), c.diff) << testing::PrintToString(c.current);
}

TEST(RowAnimation, LeavingRowsKeepTheirPlaceAmongTheNewOnes)
{
    EXPECT_EQ(drawn({1, 2, 3}, {1, 9, 3}), "1 -2 +9 3");
    EXPECT_EQ(drawn({1, 2}, {7, 8, 1, 9}), "+7 +8 1 -2 +9");
    // A changed order resets the animation, so 2 is gone at once and 9 carries no mark.
    EXPECT_EQ(drawn({1, 2, 3}, {3, 9, 1}), "3 9 1");
}

TEST(RowAnimation, ResetsForMoreThanTwentyFourChangedRows)
{
    EXPECT_FALSE(RowAnimation::between(first_rows(3), first_rows(3)));
    // The ids 4 to 27 are 24 new rows, the most that still animate.
    EXPECT_FALSE(RowAnimation::between(first_rows(3), first_rows(27))->is_reset);
    EXPECT_TRUE(RowAnimation::between(first_rows(3), first_rows(28))->is_reset);
}

} // namespace
} // namespace ui
