#pragma once

#include "app/state/dialogs.h"

namespace toolkit {
class Element;
}

namespace app {
struct OmbrivantelView;
}

/// Opens and closes the account menu, the clan hall, the social panel and the settings. One at a time can be open.
namespace app::overlays {

/// How long the account menu takes to open, and to close.
inline constexpr Duration account_menu_time = 130ms;

/// Replaces any open overlay without a closing animation. The social panel opens with its lists.
void open_overlay(OmbrivantelView&, ShellOverlay);
/// For a click on an overlay's button. If the press of that click has already closed the overlay, it stays closed.
void toggle_overlay(OmbrivantelView&, ShellOverlay);
/// Makes a press on `cover`, an element between the game and the open overlay, close the overlay. The press also
/// reaches the game.
toolkit::Element closing_cover(toolkit::Element cover, OmbrivantelView&);
/// Starts the closing animation.
void close_overlay(OmbrivantelView&);
/// Removes the overlay at once, or at the end of its closing animation.
void clear_overlay(OmbrivantelView&);

/// Opens the settings at the page of the game in view, or of the game selected in the games list. Does nothing while a
/// dialog is open.
void open_settings(OmbrivantelView&);
/// Leaves the game's shell and closes any overlay. The game stays connected. Does nothing if the DISCONNECTED dialog
/// has only just opened, since an Escape was then meant for the chat.
void show_games_list(OmbrivantelView&);

} // namespace app::overlays
