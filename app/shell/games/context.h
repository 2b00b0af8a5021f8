#pragma once

#include "app/state/games_picker.h"
#include "toolkit/window.h"

namespace app {

/// What the title bar shows of the account and its connections.
struct AccountStanding {
    std::optional<std::string> name; ///< the BattleTag without its number
    std::optional<std::uint32_t> region;
    std::size_t remaining = 0; ///< how many games are connecting or queued to connect
    bool any_failed = false;   ///< the last connection attempt of some game has failed
    bool starting = false;     ///< the active game has been told to connect and has not answered yet
};

/// Callbacks through which the games list calls the client.
struct GamesActions {
    toolkit::Fn<void(ProductKind, Instant)> select_game = [] {};
    toolkit::Fn<void()> refresh_games = [] {};
    toolkit::Fn<void()> press_sign_out = [] {};
    toolkit::Fn<void(toolkit::Point)> show_menu = [] {};
};

/// Everything needed to build a frame of the games screen. `picker` must outlive the frame, since listeners change it.
struct GamesContext {
    GamesPicker& picker;
    toolkit::Window& window;
    AccountStanding account;
    GamesActions actions;
};

} // namespace app
