/*
 * Changes the picker's state in response to time, keys and the mouse. advance_mode moves the
 * screen from Hidden through Reveal to Idle, and from Entering or Leaving back to Idle;
 * advance_titlebar does the same for refresh, sign-out and severing. Both are meant to run on each
 * frame before it is drawn. Keys and hovering change the selection directly, while opening a game
 * is left to the actions.
 */
#include "app/shell/games/steps.h"

#include "ui/foundation/easing.h"

#include <utility>

namespace app::games_list {

using ui::GameCardState;

namespace {

using Mode = GamesScreenMode;

constexpr Duration sample_connection_time = 2200ms;
constexpr Duration full_retreat_after = 1500ms; // after this time, Escape reverses the whole entering animation
constexpr Duration up_to_date_time = 800ms;
constexpr Duration shortest_severing = 600ms;

// In the order of index_of, like the cards in the row.
constexpr PerProduct<std::string_view> jump_keys{"1", "2", "3"};

void finish_sample_connections(GamesPicker& picker, Instant now)
{
    for (auto const card : all_products)
        if (picker.card_states[index_of(card)] == GameCardState::Connecting &&
            now - picker.card_changed_at[index_of(card)] >= sample_connection_time)
            picker.set_card_state(card, GameCardState::Connected, now);
}

void advance_refresh(GamesPicker& picker, AccountStanding const& account, Instant now)
{
    if (!picker.refresh_started_at)
        return;
    // A failure ends the refresh at once, without the "up to date" message. Otherwise the first
    // frame with nothing remaining notes the time, and a later one ends the refresh after 800ms.
    if (account.remaining == 0 && account.any_failed)
        picker.refresh_started_at.reset();
    else if (!picker.refresh_done_at && account.remaining == 0)
        picker.refresh_done_at = now;
    else if (picker.refresh_done_at && now - *picker.refresh_done_at >= up_to_date_time)
        picker.refresh_started_at.reset();
}

bool severing_is_over(SeveringState const& severing, AccountStanding const& account, Instant now)
{
    bool const busy = account.remaining > 0 || account.starting;
    // A name means that another account is in place, so there is nothing left to wait for. Without
    // one, the shortest time keeps a quick sign-out from merely flashing by.
    return account.name || (!busy && now - severing.started_at >= shortest_severing);
}

void handle_choice_key(GamesPicker& picker, std::string_view key, GamesActions const& actions, Instant now)
{
    if (key == "left" || key == "right")
        picker.move_selection(key == "left" ? -1 : +1, now);
    else if (key == "enter" || key == "space")
        actions.select_game(picker.selected, now);
    else if (key == "escape" && !picker.live) // a live card's state always follows its session
        picker.set_card_state(picker.selected, picker.card_state(picker.selected), now);

    // A jump key opens its game without moving the selection here; the action decides what
    // follows.
    for (auto const card : all_products)
        if (key == jump_keys[index_of(card)])
            actions.select_game(card, now);
}

} // namespace

void advance_mode(GamesPicker& picker, Instant now)
{
    if (!picker.live)
        finish_sample_connections(picker, now);

    // The reveal starts with the first frame rather than when the picker was made, so no part of
    // it is lost before the window draws.
    if (picker.mode.is<Mode::Hidden>()) {
        picker.mode = Mode::Reveal{now};
    } else if (picker.mode.is_settled(now)) {
        // `entering` points into the mode, so its card has to be read before Idle replaces it
        // below.
        if (auto const* entering = picker.mode.as<Mode::Entering>()) {
            picker.entered = true;
            picker.entered_curtain = {entering->card, now};
        }
        picker.mode = Mode::Idle{};
    }
    // Comes after the change to Idle, so that automatic entering can start in the same frame.
    // `entered` keeps it from starting again once the game is open.
    if (picker.mode.is<Mode::Idle>() && !picker.entered && picker.auto_enter && picker.owns(picker.selected))
        picker.mode = Mode::Entering{picker.selected, now};
}

bool advance_titlebar(GamesPicker& picker, AccountStanding const& account, Instant now)
{
    advance_refresh(picker, account, now);
    if (!picker.sign_out_armed(now))
        picker.sign_out_armed_at.reset();
    if (picker.severing && severing_is_over(*picker.severing, account, now))
        picker.severing.reset();
    return picker.refresh_started_at || picker.sign_out_armed_at || picker.severing;
}

void handle_key(GamesPicker& picker, std::string_view key, GamesActions const& actions, Instant now)
{
    if (picker.entered) // The key has just ended the entering animation, and goes to the game's composer.
        return;
    if (picker.screen != GamesScreenKind::GamesList) {
        if (key != "escape")
            picker.step_preview_state(now);
    } else if (picker.mode.accepts_choice()) {
        handle_choice_key(picker, key, actions, now);
    } else if (auto const* entering = picker.mode.as<Mode::Entering>(); entering && key == "escape") {
        // Turns the time spent into the share to reverse: 750ms of 1500ms gives 0.5, and from
        // 1500ms on it is 1.
        picker.mode = Mode::Leaving{ui::linear_progress(entering->started, now, full_retreat_after), now};
    }
}

void on_card_hover(GamesPicker& picker, ProductKind card, bool inside, Instant now)
{
    if (inside && picker.owns(card)) {
        picker.hovered = card;
        picker.select(card, now);
    } else if (inside || picker.hovered == card) {
        picker.hovered.reset();
    }
}

} // namespace app::games_list
