#pragma once

#include "app/state/games_screen_mode.h"
#include "ui/products/games.h"

#include <map>
#include <vector>

namespace app {

/// What the window shows before a game is entered.
enum class GamesScreenKind : std::uint8_t {
    DesignBoard, ///< A preview that shows all card states in turn.
    GamesList,
    ProductShell, ///< The client starts inside a game.
};

/// The account that the title bar still shows while the sign-out is running.
struct SeveringState {
    std::string account_name;
    std::optional<std::uint32_t> region;
    Instant started_at;
};

/// The screen of the entering animation, still drawn below the game's shell while the shell fades in.
struct EnteredCurtain {
    ProductKind card;
    Instant since;
};

/// The state of the games list. A card is identified by the `ProductKind` of its game.
struct GamesPicker {
    struct Start {
        GamesScreenKind screen = GamesScreenKind::GamesList;
        bool live = true;
        bool reduced_motion = false;
        bool auto_enter = false;
        std::optional<std::vector<std::string>> owned_codes;
    };

    static constexpr Duration sign_out_confirm_time = 3s;

    GamesPicker() = default;
    /// Selects the first owned game and gives every card its resting state.
    GamesPicker(Start, Instant now);

    /// Until the account's games are known, a preview owns all games and a live client none.
    bool owns(ProductKind) const;
    PerProduct<bool> owned_flags() const;
    std::size_t owned_count() const;
    std::optional<ProductKind> first_owned() const;
    /// The resting state of a card: without connection progress, or `NoAccount` if the game isn't owned.
    ui::GameCardState card_state(ProductKind) const;

    /// Does nothing if the card is already in that state, so that its animation doesn't restart.
    void set_card_state(ProductKind, ui::GameCardState, Instant now);
    /// Does nothing if the card is already selected.
    void select(ProductKind, Instant now);
    /// Selects the next owned card to the right (+1) or left (-1), without wrapping around.
    void move_selection(int step, Instant now);
    /// Leaves the game's shell and replays the entrance animation of the games list.
    void return_to_list(Instant now);
    /// Whether the next press on the sign-out control confirms an earlier press.
    bool sign_out_armed(Instant now) const;

    /// When the design board switches to the next card state. Empty unless the board is shown.
    std::optional<Instant> next_board_step() const;
    /// Shows the design board's cards in their next state.
    void step_preview_state(Instant now);

    GamesScreenKind screen = GamesScreenKind::GamesList;
    bool live = true; ///< Shows no sample data.
    bool reduced_motion = false;
    bool auto_enter = false;

    GamesScreenMode mode;
    bool entered = false; ///< A game's shell fills the window.
    std::optional<EnteredCurtain> entered_curtain;

    std::optional<std::vector<std::string>> owned_codes;
    std::optional<ProductKind> hovered;
    ProductKind selected = ProductKind::StarCraft2;
    ProductKind previous = ProductKind::StarCraft2;
    Instant selection_changed_at;

    PerProduct<ui::GameCardState> card_states{};
    PerProduct<ui::GameCardState> previous_card_states{};
    PerProduct<Instant> card_changed_at{};
    std::map<ProductKind, ui::GameCardTexts> card_texts;

    // The state of the title bar.
    std::optional<Instant> sign_out_armed_at;
    std::optional<SeveringState> severing;
    std::optional<Instant> refresh_started_at;
    std::optional<Instant> refresh_done_at;
    std::size_t refresh_total = 0;

    // The state of the design board.
    ui::GameCardState preview_state = ui::GameCardState::Idle;
    ui::GameCardState preview_previous = ui::GameCardState::Idle;
    Instant preview_changed_at;
    ProductKind featured_game = ProductKind::StarCraft2;
};

} // namespace app
