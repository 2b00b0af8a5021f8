/*
 * Computes the look of a card at one instant of its change from one state to another. Each
 * animated value has a row of six targets, one for each state, and moves from the old state's
 * entry to the new one's along an eased curve over its own duration. The instant comes in as an
 * argument and nothing is kept between calls, so an animation is a series of calls with the same
 * states and start time and a later `now`.
 */
#include "ui/products/game_card/visual.h"

#include "ui/foundation/easing.h"

#include <fmt/core.h>

#include <cmath>

namespace ui {

using toolkit::Color;

namespace {

constexpr Duration color_time = 600ms;
constexpr Duration art_time = 900ms;
constexpr Duration bleed_time = 1400ms;
constexpr Duration badge_time = 600ms;
constexpr Duration scan_time = 400ms;
// Tied to the public constant, which callers can use to tell when a card is at rest. Any duration
// above that exceeded it would leave the card moving after `settling_time`.
constexpr Duration progress_time = GameCardVisual::settling_time;

/// One value for each `GameCardState`: idle, focused, connecting, connected, no account, unreachable.
template <class T>
using PerState = std::array<T, all_card_states.size()>;

// The numeric value of the state is the index, so these entries, like the rows in `compute`, must
// follow the order of the enum.
constexpr PerState<std::string_view> verbs{"CONNECT", "CONNECT", "CONNECTING…", "ENTER", "SIGN IN", "RETRY NOW"};

/// The transition from one card state to another.
struct Glide {
    std::size_t from, to;
    Instant started, now;

    float eased(Duration time) const { return eased_progress(started, now, time); }
    float number(Duration time, PerState<float> values) const
    {
        // `std::lerp` returns its ends exactly at 0 and 1, and a constant when both are equal:
        // `glow` stays at 1 from Focused to Connecting.
        return std::lerp(values[from], values[to], eased(time));
    }
    Color color(PerState<Color> values) const { return mix(values[from], values[to], eased(color_time)); }
};

} // namespace

GameCardVisual GameCardVisual::compute(GameProduct const& game, GameCardState from, GameCardState to,
                                       Instant changed_at, Instant now)
{
    using enum GameCardState;
    Glide const glide{static_cast<std::size_t>(from), static_cast<std::size_t>(to), changed_at, now};
    // Members that read only `to` switch in the first frame. From Idle to Connecting, 1 s into its
    // 2 s, `progress` is halfway from 0.05 to 0.7, at 0.375, while the 400 ms `scan` has already
    // reached 1.
    return {
        .state = to,
        .status_line = game_card::status_text(game, to),
        .verb = verbs[glide.to],
        .clan_tag = to == Idle || to == Focused ? game.tag : std::nullopt,
        .grayscale = to == NoAccount || to == Unreachable,
        .edge_color = glide.color({game.edge_idle, game.focus, game.focus, game.focus, game.edge_muted, game.err}),
        .text_color =
            glide.color({game.text, game.text_bright, game.text_bright, game.text_bright, game.text, game.text}),
        .accent_color = glide.color({game.text, game.text, game.focus, game.ok, game.text_dim, game.warn}),
        .glow = glide.number(color_time, {0, 1, 1, 1, 0, 0}),
        .opacity = glide.number(color_time, {1, 1, 1, 1, 0.75f, 1}),
        .emphasis = glide.number(color_time, {0.55f, 1, 1, 1, 0.55f, 0.55f}),
        .art_opacity = glide.number(art_time, {0.5f, 1, 0.75f, 0.9f, 0.45f, 0.5f}),
        .art_bleed = glide.number(bleed_time, {0, 10, 4, 6, 0, 0}),
        .error_tint = glide.number(art_time, {0, 0, 0, 0, 0, 1}),
        .connected = glide.number(badge_time, {0, 0, 0, 1, 0, 0}),
        .signal_lost = glide.number(badge_time, {0, 0, 0, 0, 0, 1}),
        .scan = glide.number(scan_time, {0, 0, 1, 0, 0, 0}),
        .floor = glide.number(badge_time, {0, 0, 1, 0, 0, 0}),
        .progress = glide.number(progress_time, {0.05f, 0.05f, 0.7f, 0.05f, 0.05f, 0.05f}),
    };
}

std::string game_card::status_text(GameProduct const& game, GameCardState state)
{
    using enum GameCardState;
    switch (state) {
    case Idle: return fmt::format("{} · {}", game.sample_account, game.sample_region);
    case Focused: return fmt::format("{} · {} · {}", game.sample_account, game.sample_region, game.sample_latency);
    case Connecting: return std::string(game.handshake_line);
    case Connected: return fmt::format("{} · 1 online · {}", game.sample_channel, game.sample_latency);
    case NoAccount: return "No profile on this network yet";
    case Unreachable: return "Unreachable · retrying in 0:07";
    }
    // Reached only by a value outside the enum. With no default case, compilers can warn when a
    // new state lacks a text.
    return {};
}

} // namespace ui
