#pragma once

#include "app/state/games_picker.h"
#include "toolkit/window.h"

namespace app {

/// What the title bar shows of the account and its connections.
struct AccountStanding {
    std::optional<std::string> name; ///< without its number
    std::optional<std::uint32_t> region;
    std::size_t remaining = 0; ///< the games that are connecting or waiting to
    bool any_failed = false;   ///< some game's last attempt has ended in an error
    bool starting = false;     ///< the active game has been told to connect and has not answered yet
};

/// What the games list asks of the client.
struct GamesActions {
    toolkit::Fn<void(ProductKind, Instant)> select_game = [] {};
    toolkit::Fn<void()> refresh_games = [] {};
    toolkit::Fn<void()> press_sign_out = [] {};
    toolkit::Fn<void(toolkit::Point)> show_menu = [] {};
};

/// All that one frame of the games screen is built from. The picker outlives the frame, since listeners change it.
struct GamesContext {
    GamesPicker& picker;
    toolkit::Window& window;
    AccountStanding account;
    GamesActions actions;
};

} // namespace app
