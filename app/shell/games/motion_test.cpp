/*
 * Checks the animation curves and the phase changes at chosen instants, without a window.
 * picker_in builds a picker and puts it straight into a phase that began at `start`, so a test can
 * ask for the motion at any offset from there. The expected numbers follow from the delays and
 * lengths in the motion code and have to change with them.
 */
#include "app/shell/games/motion.h"

#include "app/shell/games/steps.h"

#include <gtest/gtest.h>

namespace app::games_list {
namespace {

using enum ProductKind;
using Mode = GamesScreenMode;

constexpr Instant start{1h};
constexpr ui::GameCardMetrics metrics{.width = 290, .row_gap = 32};

GamesPicker picker_in(Mode mode, std::vector<std::string> codes = {"S2", "S1", "W3"})
{
    GamesPicker picker({.owned_codes = std::move(codes)}, start);
    picker.mode = mode;
    return picker;
}

TEST(GamesMode, EachTransitionEndsInIdleAfterItsLength)
{
    // Reveal lasts until the third card has risen: 350 + 2 * 130 + 700 = 1310ms. Entering lasts
    // until its bar is full: 900 + 900 = 1800ms.
    std::pair<Mode, Duration> const cases[] = {
        {Mode::Reveal{start}, 1310ms},
        {Mode::Entering{Remastered, start}, 1800ms},
        {Mode::Leaving{0.5f, start}, 200ms},
    };
    for (auto const& [mode, length] : cases) {
        auto picker = picker_in(mode);
        advance_mode(picker, start + length - 1ms);
        EXPECT_EQ(picker.mode.phase.index(), mode.phase.index());
        advance_mode(picker, start + length);
        EXPECT_TRUE(picker.mode.is<Mode::Idle>());
        // Reveal and Leaving also end in Idle, but must not mark the game as entered.
        EXPECT_EQ(picker.entered, mode.is<Mode::Entering>());
    }
}

TEST(GamesMotion, EachCardAppearsAtAFixedTimeWhicheverGamesAreOwned)
{
    // Warcraft3 is the only card here, yet still waits for 350 + 2 * 130 = 610ms.
    auto const picker = picker_in(Mode::Reveal{start}, {"W3"});
    auto const at = [&picker](Duration time) { return tile_motion(picker, Warcraft3, metrics, start + time); };
    EXPECT_EQ(at(609ms).opacity, 0);
    EXPECT_EQ(at(609ms).y, 28);
    EXPECT_GT(at(620ms).opacity, 0);
    EXPECT_FALSE(at(1099ms).settled);
    EXPECT_TRUE(at(1100ms).settled);
    EXPECT_EQ(at(1310ms).y, 0);
}

TEST(GamesMotion, ChosenCardMovesToTheMiddleOfTheRow)
{
    struct Case {
        std::vector<std::string> owned;
        ProductKind chosen;
        float distance;
    };
    // One slot is 290 + 32 = 322. Three cards have their middle at 322 and two at 161, so the
    // second of two cards moves 161 - 322 = -161.
    Case const cases[] = {
        {{"S2", "S1", "W3"}, StarCraft2, 322},
        {{"S2", "S1", "W3"}, Remastered, 0},
        {{"S1", "W3"}, Remastered, 161},
        {{"S2", "W3"}, Warcraft3, -161},
        {{"W3"}, Warcraft3, 0},
    };
    for (auto const& c : cases) {
        // The flight starts at 250ms and takes 700ms, so it has just ended at 950ms.
        auto const landed =
            tile_motion(picker_in(Mode::Entering{c.chosen, start}, c.owned), c.chosen, metrics, start + 950ms);
        EXPECT_FLOAT_EQ(landed.x, c.distance);
        EXPECT_FLOAT_EQ(landed.scale, 1.25f);
    }
}

TEST(GamesMotion, ReducedMotionFadesAndScalesInPlace)
{
    for (Mode const mode : {Mode{}, Mode{Mode::Reveal{start}}, Mode{Mode::Entering{StarCraft2, start}}}) {
        auto const full = picker_in(mode);
        auto reduced = full;
        reduced.reduced_motion = true;
        EXPECT_EQ(picker_motion(reduced, start + 400ms).chrome_offset, 0);
        for (auto const card : all_products) {
            // StarCraft2 is the entering card because it has a way to go. Remastered is already in
            // the middle of three, so its x would stay 0 and the check below would fail.
            auto const moving = tile_motion(full, card, metrics, start + 400ms);
            auto const still = tile_motion(reduced, card, metrics, start + 400ms);
            EXPECT_TRUE(moving.x != 0 || moving.y != 0);
            EXPECT_EQ(std::tie(still.x, still.y, still.opacity, still.scale),
                      std::tuple(0, 0, moving.opacity, moving.scale));
        }
    }
}

} // namespace
} // namespace app::games_list
