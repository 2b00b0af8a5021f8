/*
 * Builds the art, title and state layers of a game card, and the backdrops made from the same
 * pictures. `status_layer` stacks its layers from the bottom up, so the order of the `child` calls
 * is the order of drawing. The strengths in `GameCardVisual` decide which of the optional layers
 * are added and how strongly they show. `dim_layer` and `scrim` share `backdrop` and differ in the
 * opacity of the art and in the tint.
 */
#include "ui/products/game_card/art.h"

#include "system/unicode.h"
#include "toolkit/image.h"
#include "ui/foundation/easing.h"
#include "ui/products/fonts.h"

#include <cmath>

namespace ui {

using namespace toolkit;

namespace {

constexpr Gradient painted_ground{.from = rgb(0x0f0a06), .to = rgb(0x1a1004)};
constexpr Color firelight = rgba(0xe88c3073);
constexpr Color moonlight = rgba(0x5a6e8c40);
constexpr Color scrim_night = rgba(0x020810b3);

constexpr Color board_ground = rgb(0x0a0d12);
constexpr Color board_edge = rgb(0x1a2028);
constexpr Color board_title = rgb(0xe6edf7);
constexpr Color board_note = rgb(0x6e7a8c);

// Angles of a gradient in degrees, clockwise from the top. An angle of 45 therefore starts at the
// lower left corner and 225 at the upper right.
constexpr float upwards = 0, rightwards = 90, downwards = 180;

Element wash(Gradient gradient)
{
    return div().cover().bg(gradient);
}

/// A gradient that starts with `color` and is fully transparent at `reach`.
Gradient fading(float angle, Color color, float reach)
{
    // The end is the same colour with no alpha, so the hue stays the same while it fades. A reach
    // of 0.7 leaves the last 30 % of the way clear.
    return {angle, color, color.with_alpha(0), 0, reach};
}

Element art_picture(GameProduct const& game, Tone tone = Tone::Color)
{
    return image(asset(game.background_art), Fit::Cover, tone).cover().full();
}

Element art(GameProduct const& game, GameCardVisual const& visual)
{
    // The negative inset lets the art stand out on each side: a bleed of 6 makes it 12 wider and
    // higher than its parent. `status_layer` clips what stands out.
    auto const zoomed = div().absolute().inset(-visual.art_bleed).opacity(visual.art_opacity);
    // A game with a bevel gradient gets a painted ground instead of its picture, lit warm from the
    // lower left and cool from the upper right.
    if (game.bevel_gradient)
        return zoomed.bg(painted_ground)
            .child(wash(fading(45, firelight, 0.7f)))
            .child(wash(fading(225, moonlight, 0.65f)));
    return zoomed.child(art_picture(game, visual.grayscale ? Tone::Grey : Tone::Color));
}

Element title(GameProduct const& game, GameCardVisual const& visual, GameCardMetrics const& metrics)
{
    // Setting both left and right limits the width to the card's padding, so a long name is
    // clipped there instead of wrapping upwards over the art.
    return div()
        .absolute()
        .left(metrics.pad_x)
        .right(metrics.pad_x)
        .bottom(10)
        .clip()
        .nowrap()
        .font(display_face(game.kind))
        .weight(fonts::bold)
        .font_size(metrics.title_size)
        .color(visual.text_color)
        .child(game.uppercase_titles ? unicode::to_upper(game.display_name) : std::string(game.display_name));
}

Element dot(float size, Color color)
{
    return div().size(size, size).radius(size / 2).bg(color);
}

Element badge(GameCardMetrics const& metrics, Color color)
{
    // The horizontal side is left open, and each caller has to set `left` or `right`.
    return div().absolute().top(8).row().items(Align::Center).font_size(metrics.badge_size).color(color);
}

/// A dot that pulses five times and then stays lit, so that a client left offline draws no more frames.
Element ember(GameProduct const& game)
{
    constexpr int pulses = 5;
    return dot(8, game.err).animate("game-card-ember", {.duration = pulses * 1200ms}, [](Element self, float t) {
        // Each pulse dims from 1 towards 0.35 and then jumps back. At t = 0.5 the product is 2.5,
        // the remainder 0.5 and the opacity 0.675. At t = 1 the remainder is 0, which leaves the
        // dot fully lit.
        self.opacity(std::lerp(1.0f, 0.35f, ease_in_out_quad(std::fmod(t * pulses, 1.0f))));
    });
}

Element signal_lost_badge(GameProduct const& game, GameCardMetrics const& metrics)
{
    return badge(metrics, game.warn)
        .left(10)
        .gap(6)
        .font(fonts::eurostile_extended)
        .weight(fonts::bold)
        .child(ember(game))
        .child("SIGNAL LOST");
}

Element connected_badge(GameProduct const& game, GameCardMetrics const& metrics)
{
    return badge(metrics, game.accent)
        .right(8)
        .gap(5)
        .child(dot(6, game.accent).shadow({.color = game.accent.with_alpha(0.9f), .blur = 6}))
        .child("CONNECTED");
}

Element scan_sweep(GameProduct const& game)
{
    // The band is 26 % wide and travels from -30 % to 110 %, so it starts and ends outside the
    // area and its jump back is not seen. This relies on the parent clipping it.
    return div()
        .absolute()
        .top(0)
        .bottom(0)
        .w(pct(26))
        .bg(Gradient{rightwards, game.glow_rgba.with_alpha(0), game.glow_rgba, 0, 0.5f})
        .animate("game-card-scan", {.duration = 1400ms, .repeat = true},
                 [](Element self, float t) { self.left(pct(std::lerp(-30.0f, 110.0f, t))); });
}

Element backdrop(GameProduct const& game, float art_opacity, Gradient tint)
{
    // The art's opacity applies to the picture alone, so the tint over it keeps its own strength.
    // The callers then fade both together.
    return div().cover().clip().child(art_picture(game).opacity(art_opacity)).child(wash(tint));
}

} // namespace

Element game_card::status_layer(GameProduct const& game, GameCardVisual const& visual, GameCardMetrics const& metrics)
{
    // The area takes the height that is left in the card, but at least `art_height`. The wash
    // stays clear for the upper 40 % and reaches the full status colour at the bottom, behind the
    // title.
    auto const area = div()
                          .flex1()
                          .min_h(metrics.art_height)
                          .clip()
                          .child(art(game, visual))
                          .child(wash({downwards, game.status_rgba.with_alpha(0), game.status_rgba, 0.4f, 1}))
                          .child(title(game, visual, metrics));
    // An `Element` is a handle, so `child` changes `area` although it is const and the result is
    // dropped. Layers that do not show are left out altogether, which keeps the animations of the
    // sweep and the ember from asking for frames on a resting card.
    if (shows(visual.glow))
        area.child(wash(fading(upwards, game.glow_rgba.with_alpha(0.24f * visual.glow), 0.65f)));
    if (shows(visual.error_tint))
        area.child(div().cover().bg(game.err.with_alpha(0.14f * visual.error_tint)));
    if (shows(visual.signal_lost))
        area.child(signal_lost_badge(game, metrics).opacity(visual.signal_lost));
    if (shows(visual.scan))
        area.child(scan_sweep(game).opacity(visual.scan));
    if (shows(visual.connected))
        area.child(connected_badge(game, metrics).opacity(visual.connected));
    return area;
}

Element game_card::gallery_header()
{
    return div()
        .fixed()
        .row()
        .items(Align::Baseline)
        .justify(Justify::Between)
        .pad_x(20)
        .pad_y(12)
        .bg(board_ground)
        .border(0, 0, 1, 0, board_edge)
        .child(text("GAME CARD — LIVE STATES").font(fonts::eurostile_extended).font_size(13).color(board_title))
        .child(text("design-time data").font_size(10.5f).color(board_note));
}

Element games_picker::dim_layer(GameProduct const& game, float opacity)
{
    return backdrop(game, 0.22f, fading(upwards, game.glow_rgba.with_alpha(0.18f), 0.6f)).opacity(opacity);
}

Element games_picker::scrim(GameProduct const& game, float opacity)
{
    // The glow at the bottom turns into the night colour at three quarters of the height, and the
    // rest above stays in that colour.
    return backdrop(game, 0.55f, {upwards, game.glow_rgba.with_alpha(0.3f), scrim_night, 0, 0.75f}).opacity(opacity);
}

} // namespace ui
