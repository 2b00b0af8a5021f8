#pragma once

#include "app/state/games_screen_mode.h"
#include "ui/products/games.h"

#include <map>
#include <vector>

namespace app {

/// What the window shows before a game is entered.
enum class GamesScreenKind : std::uint8_t {
    DesignBoard,
    GamesList,
    ProductShell, ///< nothing: it starts inside a game
};

/// The account as the title bar keeps showing it while the sign-out runs.
struct SeveringState {
    std::string account_name;
    std::optional<std::uint32_t> region;
    Instant started_at;
};

/// The entering screen, lingering beneath a shell that fades in.
struct EnteredCurtain {
    ProductKind card;
    Instant since;
};

/// The state of the games list. A card goes by the `ProductKind` of its game.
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
    /// With the first owned game selected and every card at rest.
    GamesPicker(Start, Instant now);

    /// Until the account's games are known, a preview owns them all and a live client none.
    bool owns(ProductKind) const;
    PerProduct<bool> owned_flags() const;
    std::size_t owned_count() const;
    std::optional<ProductKind> first_owned() const;
    /// The state that a card rests in.
    ui::GameCardState card_state(ProductKind) const;

    /// Nothing happens, and no animation restarts, if the card is in that state already.
    void set_card_state(ProductKind, ui::GameCardState, Instant now);
    /// Likewise for the card that is selected already.
    void select(ProductKind, Instant now);
    /// To the next owned card on the right (+1) or left (-1), without wrapping round.
    void move_selection(int step, Instant now);
    /// Leaves the game's shell and lets the list reveal itself again.
    void return_to_list(Instant now);
    /// Whether a press on the sign-out control would be the second, confirming one.
    bool sign_out_armed(Instant now) const;

    /// When the design board goes on to the next state by itself. Never, where there is no board.
    std::optional<Instant> next_board_step() const;
    /// Shows the design board's cards in their next state.
    void step_preview_state(Instant now);

    GamesScreenKind screen = GamesScreenKind::GamesList;
    bool live = true; ///< no sample data is shown
    bool reduced_motion = false;
    bool auto_enter = false;

    GamesScreenMode mode;
    bool entered = false; ///< a game's shell fills the window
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

    // The title bar.
    std::optional<Instant> sign_out_armed_at;
    std::optional<SeveringState> severing;
    std::optional<Instant> refresh_started_at;
    std::optional<Instant> refresh_done_at;
    std::size_t refresh_total = 0;

    // The design board.
    ui::GameCardState preview_state = ui::GameCardState::Idle;
    ui::GameCardState preview_previous = ui::GameCardState::Idle;
    Instant preview_changed_at;
    ProductKind featured_game = ProductKind::StarCraft2;
};

} // namespace app
