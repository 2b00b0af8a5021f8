/*
 * Builds one scrolling page that shows the game card in its preview states. A single preview state
 * in the picker, with its predecessor and time of change, drives both the large card at the top
 * and the row of all games, so they change together. A click on either section steps that state.
 * The games list itself sits between them, and the palettes at the end don't depend on the state.
 * Frames are requested only while a change is settling.
 */
#include "app/shell/games/design_board.h"

#include "app/shell/games/palette.h"
#include "app/shell/games/picker.h"
#include "system/unicode.h"
#include "ui/foundation/fonts.h"
#include "ui/foundation/scrollbar.h"
#include "ui/products/fonts.h"
#include "ui/products/game_card/art.h"
#include "ui/products/game_card/card.h"

#include <fmt/core.h>

namespace app::games_list {

using namespace toolkit;
using namespace ui;

namespace {

constexpr Color caption_color = palette::message;
constexpr Color sentence_color = rgb(0x8a96a8), footnote_color = rgb(0x5a6478);
constexpr Color unlit_bar = rgb(0x1a2430), together_ground = rgb(0x05070a), tile_edge = rgb(0x1a2430);

// The table below is sized by `all_card_states`: a surplus row doesn't compile, but a missing one
// leaves empty texts. Its rows must follow the order of the enum, since `hero_text` uses the
// state's value as the index.
struct StateWords {
    std::string_view name, sentence;
};

/// Indexed by `GameCardState`.
constexpr std::array<StateWords, all_card_states.size()> state_words{{
    {"IDLE", "Resting. Art dimmed, bevel at half brightness. The card waits."},
    {"HOVER / FOCUSED", "The realm wakes: art blooms and zooms, its focus colour floods the floor, ping appears."},
    {"CONNECTING", "Scan beam sweeps the art while the status line names the protocol stage."},
    {"CONNECTED", "Badge lands on the art, status turns green, the verb flips to ENTER."},
    {"NO ACCOUNT", "Grey — no identity here yet. The bevel stays but drops to a whisper."},
    {"UNREACHABLE", "Cold, ember beacon pulsing. Retry countdown runs inline."},
}};

GameCardVisual demonstration(GamesContext const& context, GameProduct const& game)
{
    // Nothing read from the picker here depends on `game`, so calls for different games in one
    // frame show the same state at the same point of its transition.
    auto const& picker = context.picker;
    return GameCardVisual::compute(game, picker.preview_previous, picker.preview_state, picker.preview_changed_at,
                                   context.window.now());
}

Element stepping_on_click(Element section, GamesPicker& picker)
{
    // Keeps a pointer to the picker, which must still exist when the click arrives. The time comes
    // from the window that was clicked.
    return section.cursor(Cursor::Hand).on_click([picker = &picker](Event const& click) {
        picker->step_preview_state(click.window->now());
    });
}

Color state_color(GameProduct const& game, GameCardState state)
{
    switch (state) {
    case GameCardState::Connected: return game.ok;
    case GameCardState::Unreachable: return game.err;
    case GameCardState::NoAccount: return caption_color;
    // Idle, hovered and connecting cards share the game's focus colour.
    default: return game.focus;
    }
}

Element state_bar(GameProduct const& game, GameCardState current)
{
    auto const bar = div().row().gap(5).margin_top(8);
    // Adds one bar per state and lights just the current one. Six bars of 36 with five gaps of 5
    // take 241, which fits the text column of 320.
    for (auto const state : all_card_states)
        bar.child(div().size(36, 3).bg(state == current ? state_color(game, state) : unlit_bar));
    return bar;
}

Element hero_text(GameProduct const& game, GameCardState state)
{
    // Counts from 0, while the caption counts from 1: the idle state has index 0 and reads "1 /
    // 6".
    auto const index = static_cast<std::size_t>(state);
    // Both branches must give the same type, so the unchanged name is copied into a string too.
    auto const name = game.uppercase_titles ? unicode::to_upper(game.display_name) : std::string(game.display_name);
    auto const count = fmt::format("{} / {} · auto-cycles · click anywhere to step", index + 1, state_words.size());
    return div()
        .w(320)
        .col()
        .gap(8)
        .color(caption_color)
        .children({
            text("GAME CARD · LIVE STATES · " + name).font_size(10),
            text(state_words[index].name)
                .font(fonts::eurostile_extended)
                .weight(fonts::bold)
                .font_size(32)
                .color(palette::name),
            text(count).font_size(11),
            state_bar(game, state),
            text(state_words[index].sentence).margin_top(8).font_size(10.5f).color(sentence_color),
            text("everything on the card derives from one palette definition per game — swap the game and the same six "
                 "states re-dress themselves.")
                .margin_top(6)
                .font_size(10)
                .color(footnote_color),
        });
}

Element hero(GamesContext const& context)
{
    auto const& game = game_product(context.picker.featured_game);
    auto const visual = demonstration(context, game);
    auto const section = div().id("games-hero").fixed().min_h(540).row().center().gap(64).clip();
    // Skips the light when the glow is too weak to show. It is added before the text and the card,
    // so it lies behind them.
    if (game_card::shows(visual.glow)) {
        // The glow sets the strength of the light at a quarter of its own value: a glow of 0.8
        // gives an alpha of 0.2, which fades to 0 at three quarters of the gradient.
        auto const light = game.glow_rgba.with_alpha(visual.glow * 0.25f);
        section.child(div().cover().bg(Gradient{.angle = 0, .from = light, .to = light.with_alpha(0), .to_at = 0.75f}));
    }
    return stepping_on_click(section, context.picker)
        .child(hero_text(game, visual.state))
        .child(game_card::compose(game, visual, large_card_metrics));
}

// Supplies the parts that the lower sections share, a hairline along the top and the caption. Gap,
// padding and content are left to the caller.
Element captioned_section(Id id, std::string_view caption)
{
    return div()
        .id(id)
        .fixed()
        .col()
        .border(1, 0, 0, 0, palette::hairline)
        .child(text(caption).font_size(11).color(caption_color));
}

Element together(GamesContext const& context)
{
    auto const cards = div().row().justify(Justify::Center).gap(list_card_metrics.row_gap);
    // The cards differ only in their `game`, which is what lets the row compare the palettes.
    for (auto const& game : GAME_PRODUCTS)
        cards.child(game_card::compose(game, demonstration(context, game), list_card_metrics));
    auto const section = captioned_section(
        "games-together",
        "TOGETHER — the same state, all three palettes in sync. one card definition; only the palette changes.");
    return stepping_on_click(section, context.picker).gap(18).pad(28, 20, 32, 20).bg(together_ground).child(cards);
}

Element palette_tile(GameProduct const& game)
{
    auto const label = text(game.palette_label).font(display_face(game.kind)).weight(fonts::bold).font_size(11);
    auto const tile = div().w(300).col().gap(6).pad_x(16).pad_y(14).border(1, tile_edge);
    tile.child(label.margin_bottom(4).color(game.text_bright));
    // Each caption is drawn in the very colour that it describes, so the text serves as its own
    // swatch.
    for (auto const& caption : game.swatch_captions())
        tile.child(text(caption.text).font_size(10.5f).color(caption.color));
    return tile;
}

// Needs no context, because it reads only the fixed game definitions. Unlike the other two
// captioned parts of the page, this one doesn't step the state when clicked.
Element palettes()
{
    auto const tiles = div().row().gap(18);
    for (auto const& game : GAME_PRODUCTS)
        tiles.child(palette_tile(game));
    auto const section = captioned_section(
        "games-palettes",
        "PALETTES — every value the card reads, per game. behaviour and structure never change; only these tokens do.");
    return section.gap(14).pad(20).child(tiles);
}

} // namespace

Element render_design_board(GamesContext const& context)
{
    // Keeps frames coming only until the last change has settled. After that the page stays still
    // and asks for none until the state changes again.
    if (context.window.now() - context.picker.preview_changed_at < GameCardVisual::settling_time)
        context.window.request_frame();

    // The sheet and its scrollbar get the same scroll state, so moving one moves the other.
    auto const offset = element_state<ScrollState>("games-sheet");
    // The children appear down the page in this order. The header is part of the scrolled content
    // and also serves as the area by which the window is dragged.
    auto const sheet = div()
                           .id("games-sheet")
                           .full()
                           .col()
                           .scroll(offset)
                           .children({
                               game_card::gallery_header().area(Area::Drag),
                               hero(context),
                               render_games_picker(context, Placement::OnBoard),
                               together(context),
                               palettes(),
                           });
    return div()
        .id("games-screen")
        .full()
        .bg(palette::night)
        .font(fonts::eurostile)
        .child(attach_scrollbar(sheet, offset));
}

} // namespace app::games_list
