/*
 * Builds the picker from the state and the motion of one frame. The window width selects the card
 * sizes, picker_motion gives the values for the surroundings, and tile_motion is asked again for
 * each card. The backdrop goes in first, then the header, cards and hints, and the entering panel
 * last. While a game is entered, its card exists twice: an invisible one holds its place in the
 * row and a flying one is drawn over it. Nothing here changes the picker.
 */
#include "app/shell/games/picker.h"

#include "app/shell/games/card.h"
#include "app/shell/games/entering.h"
#include "app/shell/games/palette.h"
#include "toolkit/image.h"
#include "ui/foundation/fonts.h"
#include "ui/products/game_card/art.h"
#include "ui/products/letter_spacing.h"

#include <algorithm>

namespace app::games_list {

using namespace toolkit;
using namespace ui;

namespace {

// The first two widths are exactly what three cards need: 3 * 290 + 2 * 32 + 2 * 48 = 1030 and 3 *
// 260 + 2 * 20 + 2 * 28 = 876. With the gap of 12 the sum is 860. Change a size and its width
// together, or the row wraps too early.
struct CardSize {
    float from_window_width;
    GameCardMetrics metrics;
};

/// The narrow gap keeps three cards in one row in the smallest window.
constexpr CardSize card_sizes[] = {
    {1030, {.width = 290, .art_height = 150, .side_padding = 48, .row_gap = 32}},
    {876, {.width = 260, .art_height = 136, .side_padding = 28, .row_gap = 20}},
    {596, {.width = 260, .art_height = 136, .side_padding = 28, .row_gap = 12}},
    {0, {.width = 300, .art_height = 120, .side_padding = 18, .row_gap = 16}},
};

// Layers weaker than this are left out instead of being drawn invisibly.
constexpr float faintest = 0.001f;

GameCardMetrics card_metrics(float window_width)
{
    auto const fits = [window_width](CardSize const& size) { return window_width >= size.from_window_width; };
    // Takes the first entry that fits, so the table must stay sorted from wide to narrow. Its last
    // entry starts at 0, which means a match is found and the result can be dereferenced.
    return std::ranges::find_if(card_sizes, fits)->metrics;
}

/// Vertical space that shrinks in a low window, before any content is cut off.
Element breathing_room(float height)
{
    return div().h(height).min_h(0);
}

// The layers are added to the caller's screen through the Element passed by value, and must go in
// before the content that lies over them.
void add_backdrop(Element screen, GamesPicker const& picker, PickerMotion const& motion, Instant now)
{
    if (motion.cover_reveal < 1)
        screen.child(div().cover().bg(palette::night).opacity(1 - motion.cover_reveal));

    // The selected game's art gives way as the entering game's scrim grows: at an enter_progress
    // of 0.25 it keeps 0.75 of its strength. A selected game that isn't owned shows no art.
    if (float const strength = 1 - motion.enter_progress; picker.owns(picker.selected) && strength > faintest) {
        float const crossed = backdrop_crossfade(picker, now);
        // The two layers share the strength, for example 0.7 and 0.3 when the crossfade is at 0.3.
        // If both games are the same, the old layer is skipped and the art simply fades in.
        if (crossed < 1 && picker.previous != picker.selected)
            screen.child(games_picker::dim_layer(game_product(picker.previous), (1 - crossed) * strength));
        screen.child(games_picker::dim_layer(game_product(picker.selected), crossed * strength));
    }
    // While an entering is being cancelled, enter_progress is above 0 but `entering` is empty, so
    // the scrim is gone at once and the art returns gradually.
    if (motion.entering && motion.enter_progress > faintest)
        screen.child(games_picker::scrim(game_product(*motion.entering), motion.enter_progress));
}

Element header()
{
    auto const logo = image(asset("images/brand/logo-tile.png")).size(72, 72);
    auto const name = letter_spaced_text("OMBRIVANTEL", 8).font(fonts::eurostile_extended).weight(fonts::bold);
    auto const motto = letter_spaced_text("UPLINK ESTABLISHED", 3.5f);
    return div()
        .id("games-header")
        .fixed()
        .col()
        .items(Align::Center)
        .children({
            logo,
            name.margin_top(11).font_size(16).color(palette::name),
            motto.margin_top(5).font_size(9).color(palette::motto),
        });
}

Element no_cards_message(GamesPicker const& picker)
{
    // No list of codes means that the library hasn't arrived yet; a list without a supported game
    // gets the other text.
    return div()
        .w(420)
        .pad_y(34)
        .row()
        .center()
        .border(1, 0, 1, 0, palette::hairline)
        .font(fonts::eurostile_extended)
        .font_size(12)
        .color(palette::message)
        .child(picker.owned_codes ? "NO SUPPORTED GAMES ON THIS ACCOUNT" : "SYNCING YOUR BATTLE.NET LIBRARY");
}

/// The chosen card while it moves to the middle and grows. Positioned absolutely, so that the other cards don't move.
Element flying_card(GamesContext const& context, ProductKind card, GameCardMetrics const& metrics)
{
    auto const motion = tile_motion(context.picker, card, metrics, context.window.now());
    // Half of the growth goes to each side, so the card grows around its centre. At a scale of
    // 1.25 a card of 290 by 150 starts 36.25 further left and reaches 18.75 further up and down.
    float const half_growth = (motion.scale - 1) / 2;
    return div()
        .id("games-flying-card")
        .absolute()
        .row()
        .opacity(motion.opacity)
        .left(slot_offset(context.picker, card, metrics) + motion.x - metrics.width * half_growth)
        .top(-metrics.art_height * half_growth)
        .bottom(-metrics.art_height * half_growth)
        .child(render_game_card(context, card, metrics, {.scale = motion.scale}));
}

Element card_row(GamesContext const& context, GameCardMetrics const& metrics, std::optional<ProductKind> entering)
{
    auto const& picker = context.picker;
    auto const row = div().id("games-row").fixed().row().wrap().justify(Justify::Center).gap(metrics.row_gap);
    if (picker.owned_count() == 0)
        return row.child(no_cards_message(picker));

    for (auto const card : all_products) {
        if (!picker.owns(card))
            continue;
        auto const motion = tile_motion(picker, card, metrics, context.window.now());
        // The entering card keeps its slot at opacity 0; without it the row would close up and the
        // flying card's offset would be wrong. x and scale are left out, as they would disturb the
        // row.
        CardMotion const in_place{
            .opacity = card == entering ? 0 : motion.opacity, .y = motion.y, .settled = motion.settled};
        row.child(render_game_card(context, card, metrics, in_place));
    }
    // Added after the cards in the row, so that the growing card covers its neighbours.
    return entering ? row.child(flying_card(context, *entering, metrics)) : row;
}

Element key_hints()
{
    auto const hints = div().id("games-hints").fixed().row().gap(10).font_size(10.5f).color(palette::hint);
    // These name keys that handle_key acts on. Space works like Enter, but isn't listed.
    for (auto const* hint : {"← → SELECT", "·", "⏎ ENTER", "·", "1 2 3 JUMP"})
        hints.child(hint);
    return hints;
}

} // namespace

Element render_games_picker(GamesContext const& context, Placement placement)
{
    auto const now = context.window.now();
    auto const metrics = card_metrics(context.window.viewport().w);
    auto const motion = picker_motion(context.picker, now);

    auto const screen = div().id("games-picker").col().center().pad_x(metrics.side_padding).clip().bg(palette::ground);
    // The minimum height of 0 lets the standalone picker become lower than its content, which is
    // what makes the breathing rooms shrink.
    if (placement == Placement::Standalone)
        screen.flex1().min_h(0);
    else
        screen.fixed().border(1, 0, 0, 0, palette::hairline);

    add_backdrop(screen, context.picker, motion, now);
    screen.children({
        breathing_room(64),
        header().opacity(motion.chrome_opacity).top(motion.chrome_offset),
        breathing_room(44),
        card_row(context, metrics, motion.entering),
        breathing_room(44),
        key_hints().opacity(motion.chrome_opacity),
        breathing_room(44),
    });
    // The panel comes last, over everything else. It starts to appear at 900ms, when the chosen
    // card begins to fade.
    if (motion.entering && motion.enter_fade > faintest)
        screen.child(
            render_entering(*motion.entering, context.picker.live, motion.enter_bar).opacity(motion.enter_fade));
    return screen;
}

} // namespace app::games_list
