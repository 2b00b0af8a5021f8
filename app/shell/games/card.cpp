/*
 * Turns the picker's state for one game into a card element. The look is computed from the
 * previous state, the current state and the time of the change, while the texts come from the
 * session. Both are then combined with the motion's scale, opacity and offset. A card that isn't
 * owned returns before the edge, glow and pointer steps. The listeners of an owned card keep
 * pointers to the picker and the window, so both must outlive the frame.
 */
#include "app/shell/games/card.h"

#include "app/shell/games/steps.h"
#include "system/find.h"
#include "ui/products/game_card/art.h"
#include "ui/products/game_card/card.h"
#include "ui/products/game_card/lines.h"

namespace app::games_list {

using namespace toolkit;
using namespace ui;

namespace {

constexpr float unselected_edge_alpha = 0.45f;

// Overwrites the effects whatever state the session is in, so an unowned game shows no glow, badge
// or scan beam.
void mute(GameCardVisual& visual, GameProduct const& game)
{
    visual.edge_color = game.edge_muted;
    visual.text_color = visual.accent_color = game.text_dim;
    visual.opacity = 0.4f;
    visual.art_opacity = 0.18f;
    visual.emphasis = 0.35f;
    visual.glow = visual.connected = visual.signal_lost = visual.error_tint = visual.scan = visual.floor = 0;
    visual.grayscale = true;
}

GameCardVisual visual_of(GamesPicker const& picker, GameProduct const& game, Instant now)
{
    auto const index = index_of(game.kind);
    auto visual = GameCardVisual::compute(game, picker.previous_card_states[index], picker.card_states[index],
                                          picker.card_changed_at[index], now);
    // Has to follow `compute`, which builds the whole visual and would otherwise replace the muted
    // values.
    if (!picker.owns(game.kind))
        mute(visual, game);
    // In live mode the computed status line and clan tag are dropped; the session's own texts
    // reach the card through `info_of`.
    if (picker.live) {
        visual.status_line.clear();
        visual.clan_tag.reset();
    }
    return visual;
}

GameCardInfo info_of(GamesPicker const& picker, ProductKind card)
{
    return {
        .texts = find_value(picker.card_texts, card),
        .owned = picker.owns(card),
        .live = picker.live,
        .card_state = picker.card_states[index_of(card)],
    };
}

Element info_block(GameProduct const& game, GameCardInfo const& info, GameCardVisual const& visual,
                   GameCardMetrics const& metrics, bool selected)
{
    // Only an owned and selected card gets the primary button. An empty label leaves the wording
    // to `action_button`.
    auto const rank = info.owned && selected ? ButtonRank::Primary : ButtonRank::Secondary;
    auto const label = info.owned ? std::nullopt : std::optional<std::string_view>("NOT OWNED");
    return div()
        .col()
        .fixed()
        .gap(9)
        .pad(12, metrics.pad_x, metrics.pad_bottom, metrics.pad_x)
        .child(game_card::availability_line(game, info, visual, metrics))
        .child(info.owned ? game_card::region_line(game, info, metrics) : Element{})
        .child(game_card::floor_line(game, visual))
        .child(game_card::action_button(game, visual, metrics, rank, label));
}

// Serves both a finished `Element` and a hover `Refinement`, hence the `auto` parameter.
void light_up(auto card, GameProduct const& game)
{
    card.border_color(game.focus).shadow(game_card::glow_shadow(game.glow_rgba));
}

// The time is read from the window when the event arrives, not when the card is built, so hover
// and selection start from the real moment of input.
Element answering_the_pointer(Element element, GamesContext const& context, ProductKind card)
{
    auto* window = &context.window;
    return element.cursor(Cursor::Hand)
        .hover([card](Refinement look) { light_up(look, game_product(card)); })
        .on_hover([picker = &context.picker, window, card](bool inside) {
            on_card_hover(*picker, card, inside, window->now());
        })
        .on_click([select = context.actions.select_game, window, card] { select(card, window->now()); });
}

} // namespace

Element render_game_card(GamesContext const& context, ProductKind card, GameCardMetrics metrics,
                         CardMotion const& motion)
{
    auto const& game = game_product(card);
    auto const visual = visual_of(context.picker, game, context.window.now());
    auto const info = info_of(context.picker, card);
    bool const selected = context.picker.selected == card;
    // `metrics` is this function's own copy, so scaling affects no other card. Width and art
    // height scale together, while the padding keeps its size: at scale 0.5 a width of 200 becomes
    // 100.
    metrics.width *= motion.scale;
    metrics.art_height *= motion.scale;

    auto const element = game_card::panel(game, visual, metrics, 0).id({"game-card", index_of(card)});
    // The two opacities multiply, so a muted card at 0.4 that is half faded in is drawn at 0.2.
    element.opacity(visual.opacity * motion.opacity).left(motion.x).top(motion.y);
    element.child(game_card::status_layer(game, visual, metrics))
        .child(info_block(game, info, visual, metrics, selected));
    if (!info.owned)
        return element;

    // There are three cases: an unselected card gets a faint edge, a selected one lights up once
    // its motion has settled, and a selected card still in motion keeps the edge that the panel
    // gave it.
    if (!selected)
        element.border_color(visual.edge_color.with_alpha(unselected_edge_alpha));
    else if (motion.settled)
        light_up(element, game);
    return answering_the_pointer(element, context, card);
}

} // namespace app::games_list
