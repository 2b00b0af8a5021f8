#pragma once

#include "app/state/dialogs.h"

namespace toolkit {
class Element;
}

namespace app {
struct OmbrivantelView;
}

/// The account menu, the clan hall, the social panel and the settings: one at a time lies above the screen.
namespace app::overlays {

/// How long the account menu takes to open, and to close.
inline constexpr Duration account_menu_time = 130ms;

/// Takes the place of the open one at once. The social panel opens on its lists.
void open_overlay(OmbrivantelView&, ShellOverlay);
/// One that the press of the same click has closed stays closed.
void toggle_overlay(OmbrivantelView&, ShellOverlay);
/// Lies behind the panel and above the game. A press there closes the panel, and goes on to whatever it has met.
toolkit::Element closing_cover(toolkit::Element, OmbrivantelView&);
/// Starts the closing animation.
void close_overlay(OmbrivantelView&);
/// Closes at once. Also what ends a closing.
void clear_overlay(OmbrivantelView&);

/// On the page of the game that is shown, or selected in the games list. Nothing happens beneath a modal.
void open_settings(OmbrivantelView&);
/// Leaves the game's shell, with whatever lies above it. The game stays connected. An Escape that was on its way when
/// the connection was lost was meant for the chat, and leads nowhere.
void show_games_list(OmbrivantelView&);

} // namespace app::overlays
