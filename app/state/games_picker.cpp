/*
 * Keeps the selection, the card states and their change times for the games list. Ownership comes
 * first: the constructor derives the selected card and the card states from `owns`, and
 * `move_selection` skips the cards that it rejects. A change stores the old value beside the new
 * one together with the time, which is what an animation between the two needs. The current time
 * is passed in and not read from a clock here.
 */
#include "app/state/games_picker.h"

#include "system/strings.h"

#include <algorithm>
#include <utility>

namespace app {

using ui::GameCardState;

GamesPicker::GamesPicker(Start start, Instant now)
    : screen(start.screen), live(start.live), reduced_motion(start.reduced_motion), auto_enter(start.auto_enter),
      owned_codes(std::move(start.owned_codes)), selection_changed_at(now), preview_changed_at(now)
{
    // If no game is owned, StarCraft2 is selected although its card is in the `NoAccount` state.
    selected = previous = first_owned().value_or(ProductKind::StarCraft2);
    for (auto const card : all_products)
        card_states[index_of(card)] = card_state(card);
    // With equal old and new states, no card starts with a transition from a default value.
    previous_card_states = card_states;
    card_changed_at.fill(now);
}

bool GamesPicker::owns(ProductKind game) const
{
    // A known but empty list is a different case: then no game is owned, even in a preview.
    if (!owned_codes)
        return !live;
    return std::ranges::any_of(*owned_codes, [game](auto const& code) {
        return strings::equal_ignoring_ascii_case(code, program_code(game));
    });
}

PerProduct<bool> GamesPicker::owned_flags() const
{
    PerProduct<bool> flags{};
    for (auto const game : all_products)
        flags[index_of(game)] = owns(game);
    return flags;
}

std::size_t GamesPicker::owned_count() const
{
    return std::ranges::count(owned_flags(), true);
}

std::optional<ProductKind> GamesPicker::first_owned() const
{
    for (auto const game : all_products)
        if (owns(game))
            return game;
    return std::nullopt;
}

GameCardState GamesPicker::card_state(ProductKind card) const
{
    return owns(card) ? ui::game_product(card).resting_state : GameCardState::NoAccount;
}

void GamesPicker::set_card_state(ProductKind card, GameCardState state, Instant now)
{
    auto const index = index_of(card);
    if (card_states[index] == state)
        return;
    previous_card_states[index] = std::exchange(card_states[index], state);
    card_changed_at[index] = now;
}

void GamesPicker::select(ProductKind card, Instant now)
{
    if (card == selected)
        return;
    previous = std::exchange(selected, card);
    selection_changed_at = now;
}

void GamesPicker::move_selection(int step, Instant now)
{
    // The index is signed, so that a step left of the first card gives -1 and ends the loop. If
    // only the games at 0 and 2 are owned, +1 from 0 skips 1 and selects 2, and another +1 reaches
    // 3 and changes nothing. `step` must not be 0, since the loop would not advance.
    for (int index = static_cast<int>(selected) + step; index >= 0 && index < std::ssize(all_products); index += step)
        if (owns(all_products[index]))
            return select(all_products[index], now);
}

void GamesPicker::return_to_list(Instant now)
{
    screen = GamesScreenKind::GamesList;
    entered = false;
    entered_curtain.reset();
    hovered.reset();
    mode = GamesScreenMode::Reveal{now};
}

bool GamesPicker::sign_out_armed(Instant now) const
{
    // The arming runs out by comparison alone: 2.9 s after the press it still holds, at exactly 3
    // s it doesn't.
    return sign_out_armed_at && now - *sign_out_armed_at < sign_out_confirm_time;
}

std::optional<Instant> GamesPicker::next_board_step() const
{
    constexpr Duration step_time = 2600ms;
    if (screen != GamesScreenKind::DesignBoard)
        return {};
    return preview_changed_at + step_time;
}

void GamesPicker::step_preview_state(Instant now)
{
    // Relies on the value of each state being its position in `all_card_states`. The remainder
    // leads from the last state back to the first.
    auto const next = (static_cast<std::size_t>(preview_state) + 1) % ui::all_card_states.size();
    preview_previous = std::exchange(preview_state, ui::all_card_states[next]);
    // This also moves the time from `next_board_step` to 2600 ms after `now`.
    preview_changed_at = now;
}

} // namespace app
