/*
 * Samples single pixels of the computed pictures and checks their colour and alpha, then checks
 * which requests share a cached picture. Positions count device pixels, two for each logical
 * pixel, and alpha is compared as a byte.
 */
#include "ui/products/modal/textures.h"

#include <gmock/gmock.h>

namespace ui {
namespace {

using testing::ElementsAre;

std::array<int, 4> pixel(toolkit::Pixels const& pixels, int x, int y)
{
    // Four bytes for each pixel, row after row. `at` throws if the position lies outside the
    // picture.
    auto const* at = &pixels.rgba.at(4 * (y * pixels.width + x));
    return {at[0], at[1], at[2], at[3]};
}

TEST(ModalTextures, ScanLinesDarkenEveryFourthRow)
{
    // An alpha of 0.1 becomes 25.5 and rounds to 0x1a; 0.28 becomes 71.4, which is 0x47.
    for (auto const& [dressing, alpha] : {std::pair{Dressing::Normal, 0x1a}, std::pair{Dressing::Alarm, 0x47}}) {
        auto const lines = modal_pixels::scanlines(10, dressing);
        ASSERT_EQ(lines.height, 20);
        for (int row = 0; row < lines.height; ++row)
            EXPECT_THAT(pixel(lines, 0, row), ElementsAre(0, 0, 0, row % 8 >= 6 ? alpha : 0)) << row;
    }
}

TEST(ModalTextures, LightAndShadeFadeFromTheEdgesAndHazardStripesAlternate)
{
    auto const vignette = modal_pixels::vignette();
    EXPECT_THAT(pixel(vignette, 0, 0), ElementsAre(0, 0, 0, 77));
    EXPECT_THAT(pixel(vignette, 128, 128), ElementsAre(0, 0, 0, 0));

    auto const top = modal_pixels::sc2_strip(514, StripEdge::Top, Dressing::Normal);
    // Column 514 of 1028 lies just right of the middle, so the result falls slightly short of the
    // full hue and of the alpha 0.32 * 255 = 81.6.
    EXPECT_THAT(pixel(top, 514, 0), ElementsAre(64, 150, testing::AnyOf(231, 232), 81));
    EXPECT_EQ(pixel(top, 0, 115)[3], 0);
    auto const bottom = modal_pixels::sc2_strip(514, StripEdge::Bottom, Dressing::Normal);
    EXPECT_EQ(pixel(bottom, 514, 115)[3], 56);

    auto const wall = modal_pixels::wc3_panel(400, 200, Dressing::Alarm);
    EXPECT_THAT(pixel(wall, 400, 0), ElementsAre(200, 60, 30, 41));
    EXPECT_THAT(pixel(wall, 400, 399), ElementsAre(0, 0, 0, 127));

    auto const stripes = modal_pixels::hazard_stripes(40);
    // Column 18 has its centre at 9.25. In row 0 the sum is 9.5, still yellow; in row 1 it is 10,
    // where soot begins.
    EXPECT_THAT(pixel(stripes, 18, 0), ElementsAre(0xe8, 0xa8, 0x38, 255));
    EXPECT_THAT(pixel(stripes, 18, 1), ElementsAre(0x1a, 0x0d, 0x05, 255));
}

TEST(ModalTextures, AreCachedBySizeInWholePixels)
{
    ModalTextureCache cache;
    auto const strip = cache.sc2_strip(509.6f, StripEdge::Top, Dressing::Normal);
    EXPECT_EQ(cache.sc2_strip(510.4f, StripEdge::Top, Dressing::Normal), strip);
    EXPECT_NE(cache.sc2_strip(510, StripEdge::Top, Dressing::Alarm), strip);
    EXPECT_NE(cache.scanlines(10), cache.alarm_scanlines(10));
    // A negative height counts as one logical pixel, which is two device rows.
    EXPECT_EQ(cache.alarm_scanlines(-3).size(), (toolkit::Size{1, 2}));
}

} // namespace
} // namespace ui
