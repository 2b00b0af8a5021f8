/*
 * Renders portraits from an atlas of numbered colours and reads back the middle pixel to tell
 * which cell, placeholder or bare background was drawn.
 */
#include "ui/products/portrait.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

constexpr int columns = 4, cell_size = 8;
constexpr Color ground = rgb(0x0000ff);

/// An atlas in which the red channel of each cell is the number of the cell.
Image numbered_atlas()
{
    Pixels atlas{columns * cell_size, columns * cell_size};
    for (int y = 0; y < atlas.height; ++y)
        for (int x = 0; x < atlas.width; ++x)
            atlas.rgba.insert(atlas.rgba.end(),
                              {static_cast<uint8_t>(y / cell_size * columns + x / cell_size), 0, 0, 255});
    return picture(atlas);
}

Color middle_of(std::optional<PortraitImage> const& portrait)
{
    // The atlas has no blue in it, so a blue pixel means that nothing was drawn over the ground.
    TestWindow window([&](Window&) { return div().bg(ground).child(small_portrait(portrait, 24)); }, 24, 24);
    return window.pixel({12, 12});
}

TEST(Portrait, ShowsItsCellOfTheAtlas)
{
    auto const atlas = numbered_atlas();
    EXPECT_EQ(middle_of(PortraitImage{atlas, 5, columns}), rgb(0x050000));
    // Cell 14 would show up as 11 if row and column were swapped, while cell 5 lies on the
    // diagonal and would not change.
    EXPECT_EQ(middle_of(PortraitImage{atlas, 14, columns}), rgb(0x0e0000));
    EXPECT_EQ(middle_of(PortraitImage{atlas, 16, columns}), ground);

    auto const placeholder = middle_of(std::nullopt);
    EXPECT_NE(placeholder, ground);
    EXPECT_EQ(middle_of(PortraitImage{atlas, 5, 0}), placeholder);
}

} // namespace
} // namespace ui
