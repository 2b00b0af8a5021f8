/*
 * Turns the phase of the games screen and the current time into opacities, offsets and scales. A
 * phase that moves carries its own start time, so a frame is worked out afresh and nothing is
 * stored between frames. picker_motion covers the screen around the cards and tile_motion a single
 * card; both visit the phase and read eased curves that start after different delays. is_moving
 * tells the screen whether to ask for another frame, so a new time-dependent effect has to be
 * covered there too, or it would freeze halfway.
 */
#include "app/shell/games/motion.h"

#include "system/overloaded.h"
#include "ui/foundation/easing.h"
#include "ui/products/game_card/visual.h"

#include <algorithm>
#include <cmath>

namespace app::games_list {
namespace {

using Hidden = GamesScreenMode::Hidden;
using Reveal = GamesScreenMode::Reveal;
using Idle = GamesScreenMode::Idle;
using Entering = GamesScreenMode::Entering;
using Leaving = GamesScreenMode::Leaving;

constexpr float card_rise = 28; // how far a card rises while it appears
constexpr float card_sink = 30; // how far a card sinks while the game of another card is entered
constexpr float card_growth = 0.25f;
constexpr float header_rise = 14;
constexpr float bar_head_start = 0.08f;

constexpr Duration first_card_delay = 350ms;
constexpr Duration card_stagger = 130ms;
// The third card fades in until 1110ms and rises until 1310ms, so cards count as settled slightly
// before the last one has stopped.
constexpr Duration cards_settled_after = 1100ms;
constexpr Duration crossfade_time = 700ms;

/// The time since a phase began.
struct Timeline {
    Duration elapsed;

    float ease(Duration delay, Duration length) const { return ui::ease_out_progress(elapsed, delay, length); }
};

/// How much of a cancelled entering transition is still to be reversed.
float remainder(Leaving const& leaving, Instant now)
{
    // Falls in a straight line from the progress reached at the cancellation to 0. With progress
    // 0.5 and a length of 200ms, 0.25 is left after 100ms.
    return leaving.progress * (1 - ui::linear_progress(leaving.started, now, Leaving::length));
}

CardMotion appearing(ProductKind card, Timeline time)
{
    // The delay follows the product's fixed index, not its place among the owned games: 350ms,
    // 480ms and 610ms.
    Duration const delay = first_card_delay + card_stagger * index_of(card);
    return {.opacity = time.ease(delay, 500ms),
            .y = card_rise * (1 - time.ease(delay, 700ms)),
            .settled = time.elapsed >= cards_settled_after};
}

CardMotion flying(float distance, float flown, float opacity)
{
    // `flown` runs from 0 in the row to 1 in the middle, where the scale is 1.25.
    return {.opacity = opacity, .x = distance * flown, .scale = 1 + card_growth * flown};
}

CardMotion sinking(float sunk, float faded)
{
    return {.opacity = 1 - faded, .y = card_sink * sunk};
}

/// `distance` is measured from the card's place to the middle of the row.
CardMotion card_motion(GamesPicker const& picker, ProductKind card, float distance, Instant now)
{
    return std::visit(Overloaded{
                          [](Hidden) { return CardMotion{.opacity = 0, .y = card_rise, .settled = false}; },
                          [=](Reveal reveal) { return appearing(card, {now - reveal.started}); },
                          [](Idle) { return CardMotion{}; },
                          [=](Entering entering) {
                              Timeline const time{now - entering.started};
                              // The chosen card flies from 250ms to 950ms and fades from 900ms to
                              // 1500ms, so it has almost landed before it starts to vanish. The
                              // others are gone after 500ms.
                              return card == entering.card
                                         ? flying(distance, time.ease(250ms, 700ms), 1 - time.ease(900ms, 600ms))
                                         : sinking(time.ease(0ms, 700ms), time.ease(0ms, 500ms));
                          },
                          [=, chosen = picker.selected](Leaving leaving) {
                              float const left = remainder(leaving, now);
                              return card == chosen ? flying(distance, left, 1) : sinking(left, left);
                          },
                      },
                      picker.mode.phase);
}

PickerMotion revealing(Timeline time)
{
    float const shown = time.ease(120ms, 700ms);
    return {.chrome_opacity = shown, .chrome_offset = header_rise * (1 - shown), .cover_reveal = time.ease(0ms, 700ms)};
}

PickerMotion turning_to(ProductKind game, Timeline time)
{
    // The last curve, the bar, ends at 900 + 900 = 1800ms, which is the length of Entering. A
    // curve that ran longer would be cut off by the change to Idle.
    return {
        .entering = game,
        .chrome_opacity = 1 - time.ease(0ms, 500ms),
        .enter_progress = time.ease(250ms, 800ms),
        .enter_fade = time.ease(900ms, 600ms),
        .enter_bar = std::lerp(bar_head_start, 1.0f, time.ease(900ms, 900ms)),
    };
}

bool card_glides(GamesPicker const& picker, ProductKind card, Instant now)
{
    // A card whose state equals its previous one has nothing to blend, however recently it was
    // set.
    auto const index = index_of(card);
    return picker.owns(card) && picker.card_states[index] != picker.previous_card_states[index] &&
           now - picker.card_changed_at[index] < ui::GameCardVisual::settling_time;
}

} // namespace

float slot_offset(GamesPicker const& picker, ProductKind card, ui::GameCardMetrics const& metrics)
{
    auto const owned = picker.owned_flags();
    // Counts the owned games before this card. With all three owned, 290 wide and 32 apart, the
    // third card is at 2 * 322 = 644.
    return std::count(owned.begin(), owned.begin() + index_of(card), true) * (metrics.width + metrics.row_gap);
}

CardMotion tile_motion(GamesPicker const& picker, ProductKind card, ui::GameCardMetrics const& metrics, Instant now)
{
    // The offset of the middle slot, which lies between two cards when their number is even: 322
    // for three cards, 161 for two. The 1.0f keeps the half.
    float const middle = (metrics.width + metrics.row_gap) * (picker.owned_count() - 1.0f) / 2;
    auto motion = card_motion(picker, card, middle - slot_offset(picker, card, metrics), now);
    if (picker.reduced_motion)
        motion.x = motion.y = 0;
    return motion;
}

PickerMotion picker_motion(GamesPicker const& picker, Instant now)
{
    auto motion = std::visit(
        Overloaded{
            [](Hidden) { return PickerMotion{.chrome_opacity = 0, .chrome_offset = header_rise, .cover_reveal = 0}; },
            [now](Reveal reveal) { return revealing({now - reveal.started}); },
            [](Idle) { return PickerMotion{}; },
            [now](Entering entering) { return turning_to(entering.card, {now - entering.started}); },
            [now](Leaving leaving) {
                // `entering` stays empty while leaving, so neither the flying card nor the
                // entering panel is drawn.
                float const left = remainder(leaving, now);
                return PickerMotion{.chrome_opacity = 1 - left, .enter_progress = left};
            },
        },
        picker.mode.phase);
    if (picker.reduced_motion)
        motion.chrome_offset = 0;
    return motion;
}

float backdrop_crossfade(GamesPicker const& picker, Instant now)
{
    return ui::eased_progress(picker.selection_changed_at, now, crossfade_time);
}

bool is_moving(GamesPicker const& picker, Instant now)
{
    // The comparison is strict, so the frame at exactly 700ms is the last one of the crossfade and
    // asks for no other.
    return !picker.mode.is<Idle>() || now - picker.selection_changed_at < crossfade_time ||
           std::ranges::any_of(all_products, [&picker, now](auto card) { return card_glides(picker, card, now); });
}

} // namespace app::games_list
