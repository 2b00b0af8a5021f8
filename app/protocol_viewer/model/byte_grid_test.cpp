/*
 * Checks the grid arithmetic at its limits: widths clamped to 1 and 32 tiles, a short last row,
 * and bars clipped to one byte.
 */
#include "app/protocol_viewer/model/byte_grid.h"

#include <gtest/gtest.h>

namespace app::protocol_viewer {
namespace {

TEST(ByteGrid, ARowOfBitsHoldsTheTilesThatFit)
{
    constexpr std::pair<float, std::size_t> cases[] = {{0, 1},   {126, 1},   {127, 1},  {191, 2},
                                                       {560, 7}, {2111, 32}, {4000, 32}};
    for (auto const& [width, bytes] : cases)
        EXPECT_EQ(ByteGrid::bitstream(width).bytes_per_row, bytes) << width;

    auto const grid = ByteGrid::bitstream(560);
    // At 7 bytes a row, 100 bytes take 15 rows: 15 * 51 + 2 * 12 = 789. The last row is left with
    // bytes 98 and 99.
    EXPECT_EQ(grid.height(100), 789);
    EXPECT_EQ(grid.bits_of_row(14, 100), BitRange::of_bytes(98, 100));
    EXPECT_EQ(grid.row_count(0), 0u);
}

TEST(ByteGrid, ABarCoversJustTheMarkedBitsOfItsByte)
{
    EXPECT_EQ(Bar::of({3, 11}, 0), (Bar{8.625f, 14.375f}));
    EXPECT_EQ(Bar::of({3, 11}, 1), (Bar{0, 8.625f}));
    EXPECT_EQ(Bar::of({3, 16}, 2), std::nullopt);
    EXPECT_EQ(Bar::of({3, 3}, 0), std::nullopt);
}

} // namespace
} // namespace app::protocol_viewer
