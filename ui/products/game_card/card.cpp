/*
 * Assembles a game card out of parts that can also be used singly. `compose` puts the art on top
 * and a body with the status row, the progress line and the button below it. Each part takes its
 * colours from the game, its sizes from the metrics and its momentary strengths from
 * `GameCardVisual`, so that a card is drawn afresh from these values and keeps no state here.
 */
#include "ui/products/game_card/card.h"

#include "system/strings.h"
#include "system/unicode.h"
#include "ui/products/game_card/art.h"
#include "ui/products/game_card/lines.h"

namespace ui::game_card {

using namespace toolkit;

namespace {

constexpr Color floor_track = rgba(0x6e7a8c40);

std::string in_house_style(GameProduct const& game, std::string_view label)
{
    // Labels arrive in capitals and are only recased for games without uppercase titles. "SIGN IN"
    // becomes "Sign In" for Warcraft III and "[ SIGN IN ]" for Remastered.
    auto const cased = game.uppercase_titles ? std::string(label) : title_case_words(label);
    return game.kind == ProductKind::Remastered ? "[ " + cased + " ]" : cased;
}

Element enter_key_hint(GameProduct const& game, float opacity)
{
    auto const key = div().pad_x(5).border(1, game.focus.with_alpha(0.5f)).font_size(10).color(game.focus).child("↵");
    // The hint is positioned absolutely over the button's full height, which centres it without
    // pushing the label aside.
    return div().absolute().top(0).right(8).bottom(0).row().items(Align::Center).opacity(opacity).child(key);
}

} // namespace

Element compose(GameProduct const& game, GameCardVisual const& visual, GameCardMetrics const& metrics)
{
    auto const body = div()
                          .col()
                          .fixed()
                          .gap(metrics.gap)
                          .pad(metrics.pad_top, metrics.pad_x, metrics.pad_bottom, metrics.pad_x)
                          .child(status_row(game, visual, metrics))
                          .child(floor_line(game, visual))
                          .child(action_button(game, visual, metrics, ButtonRank::Primary));
    return panel(game, visual, metrics, visual.glow).child(status_layer(game, visual, metrics)).child(body);
}

Element panel(GameProduct const& game, GameCardVisual const& visual, GameCardMetrics const& metrics, float glow)
{
    auto const card =
        div().col().w(metrics.width).bg(game.panel_rgba).border(1, visual.edge_color).opacity(visual.opacity);
    if (shows(glow))
        card.shadow(glow_shadow(game.glow_rgba.with_alpha(glow)));
    return card;
}

Element status_row(GameProduct const& game, GameCardVisual const& visual, GameCardMetrics const& metrics)
{
    // The height is fixed and equals the line height, so the row takes the same room whatever its
    // text: a size of 11 gives 14.5.
    float const height = metrics.status_size + 3.5f;
    auto const row = text_line(metrics, visual.accent_color).h(height).line_height(height);
    if (visual.clan_tag)
        row.child(div().fixed().color(game.badge).child(*visual.clan_tag));
    return row.child(visual.status_line);
}

Element floor_line(GameProduct const& game, GameCardVisual const& visual)
{
    // The bar is built even when its opacity is 0, so the button below does not move when it fades
    // in.
    return progress_bar(game, visual.progress, floor_track).opacity(visual.floor);
}

Element action_button(GameProduct const& game, GameCardVisual const& visual, GameCardMetrics const& metrics,
                      ButtonRank rank, std::optional<std::string_view> label)
{
    auto const button = button_base(game.palette_label, game.kind, in_house_style(game, label.value_or(visual.verb)));
    // A given label comes before the busy look: even while connecting, such a button is drawn as
    // disabled.
    if (!label && visual.state == GameCardState::Connecting)
        dress_busy_button(button, game.kind);
    else
        dress_button(
            button, game.kind,
            {.rank = rank, .alarm = visual.state == GameCardState::Unreachable, .disabled = label.has_value()});

    if (rank == ButtonRank::Primary && shows(visual.connected))
        button.child(enter_key_hint(game, visual.connected));
    return button.h(metrics.button_height).opacity(visual.emphasis);
}

Element progress_bar(GameProduct const& game, float fraction, Color track)
{
    constexpr float height = 2;
    // The fraction goes into the width unclamped, so callers must keep it between 0 and 1. A value
    // of 0.25 fills 25 %.
    return div().h(height).fixed().bg(track).child(
        div().size(pct(100 * fraction), height).bg(game.focus).shadow(glow_shadow(game.glow_rgba)));
}

std::string title_case_words(std::string_view text)
{
    std::vector<std::string> words;
    // Two spaces in a row yield an empty word, which the join turns back into the second space.
    for (auto const word : strings::split(text, ' ')) {
        auto const initial = unicode::first_characters(word, 1);
        // `initial` is a whole character, and its size in bytes tells where the rest begins. For
        // "ÉCRAN" that is 2.
        words.push_back(unicode::to_upper(initial) + unicode::to_lower(word.substr(initial.size())));
    }
    return strings::join(words, " ");
}

} // namespace ui::game_card
