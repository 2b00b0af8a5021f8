/*
 * Draws the game cards on two pages, one with each card state at rest and one with changes caught
 * at fixed moments. Both go through one helper that computes a card from two states and the time
 * since the change, so a moment in the middle of a glide needs no waiting.
 */
#include "gallery/products/contact_sheet.h"
#include "ui/products/game_card/art.h"
#include "ui/products/game_card/card.h"

#include <fmt/core.h>

namespace gallery {
namespace {

using namespace toolkit;
using namespace ui;

Element card(GameProduct const& game, GameCardState from, GameCardState to, Duration since)
{
    // The time since the change is passed as an instant, counted from zero. With equal states
    // there is no change to show, and the card is at rest.
    return game_card::compose(game, GameCardVisual::compute(game, from, to, {}, Instant(since)), list_card_metrics);
}

Element every_state(Window&)
{
    auto const page = stage().gap(24).child(game_card::gallery_header());
    for (auto const& game : GAME_PRODUCTS) {
        auto const row = div().row().gap(20);
        // The game's code and the state together give each card on the page its own id.
        for (auto const state : all_card_states)
            row.child(card(game, state, state, {}).id({game.code, static_cast<uint64_t>(state)}));
        page.child(row);
    }
    return page;
}

Element glides(Window&)
{
    using enum GameCardState;
    // Looked up by product index, so each game shows one change and a row shows its course over
    // time.
    constexpr PerProduct<std::pair<GameCardState, GameCardState>> changes{
        {{Idle, Connecting}, {Connecting, Connected}, {Connected, Unreachable}}};
    auto const page = stage();
    for (auto const& game : GAME_PRODUCTS) {
        auto const [from, to] = changes[index_of(game.kind)];
        auto const row = div().row().gap(20);
        // The milliseconds also serve as the id, so the moments in a row must differ.
        for (auto const since : {0ms, 200ms, 350ms, 600ms, 2000ms})
            row.child(captioned(card(game, from, to, since), fmt::format("{} ms", since.count()))
                          .id({game.code, uint64_t(since.count())}));
        page.child(row);
    }
    return page;
}

void let_the_scan_arrive(TestWindow& window)
{
    window.advance(600ms);
}

// The view keeps no state, so `make_view` can hand out the plain function.
Exhibit const states_page{{.name = "product-cards",
                           .size = {1820, 870},
                           .make_view = [] { return every_state; },
                           .pose = let_the_scan_arrive}};
Exhibit const glides_page{{.name = "product-card-glides",
                           .size = {1520, 840},
                           .make_view = [] { return glides; },
                           .pose = let_the_scan_arrive}};

} // namespace
} // namespace gallery
