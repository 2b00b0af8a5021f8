/*
 * Checks the ends of the transition for every pair of states, then single values partway through.
 * The time since the change is an argument, so the tests never wait for a clock.
 */
#include "ui/products/game_card/visual.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using enum GameCardState;

auto const& game = game_product(ProductKind::StarCraft2);

GameCardVisual glide(GameCardState from, GameCardState to, Duration since)
{
    // Starting at one hour leaves room for a negative `since`, an instant before the change.
    return GameCardVisual::compute(game, from, to, Instant(1h), Instant(1h) + since);
}

// Holds only the members that blend, so two looks can be compared without their texts. A new
// animated member must be added here to be covered.
auto weights(GameCardVisual const& v)
{
    return std::tuple(v.edge_color, v.text_color, v.accent_color, v.glow, v.opacity, v.emphasis, v.art_opacity,
                      v.art_bleed, v.error_tint, v.connected, v.signal_lost, v.scan, v.floor, v.progress);
}

TEST(GameCardVisual, AnimatesColoursAndWeightsButChangesTextsAtOnce)
{
    for (auto const from : all_card_states) {
        for (auto const to : all_card_states) {
            // With the same state at both ends the blend is constant, so these are settled looks
            // whatever the elapsed time.
            auto const old_look = glide(from, from, 300ms), new_look = glide(to, to, 300ms);
            EXPECT_EQ(weights(glide(from, to, -5s)), weights(old_look));
            EXPECT_EQ(weights(glide(from, to, GameCardVisual::settling_time)), weights(new_look));

            auto const first = glide(from, to, 0s);
            EXPECT_EQ(weights(first), weights(old_look));
            EXPECT_EQ(std::tie(first.verb, first.status_line, first.clan_tag, first.grayscale),
                      std::tie(new_look.verb, new_look.status_line, new_look.clan_tag, new_look.grayscale));
        }
    }
}

TEST(GameCardVisual, EachWeightHasItsOwnTransitionTime)
{
    // A quarter of the 400 ms gives 0.125 and not 0.25, because progress is eased; at half time
    // the curve passes through 0.5.
    EXPECT_FLOAT_EQ(glide(Idle, Connecting, 100ms).scan, 0.125f);
    EXPECT_FLOAT_EQ(glide(Idle, Connecting, 150ms).glow, 0.125f);
    EXPECT_FLOAT_EQ(glide(Idle, Connecting, 300ms).floor, 0.5f);
    EXPECT_FLOAT_EQ(glide(Idle, Unreachable, 450ms).error_tint, 0.5f);
    EXPECT_FLOAT_EQ(glide(Idle, Focused, 700ms).art_bleed, 5);
    EXPECT_FLOAT_EQ(glide(Idle, Connecting, 1s).progress, 0.375f);
    // Halfway from 0x133e5b to 0x33a8f0: red is (0x13 + 0x33) / 2 = 0x23, and blue, at 165.5,
    // rounds up to 0xa6.
    EXPECT_EQ(glide(Idle, Focused, 300ms).edge_color, toolkit::rgb(0x2373a6));
}

} // namespace
} // namespace ui
