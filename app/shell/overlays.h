#pragma once

#include "app/state/dialogs.h"

namespace toolkit {
class Window;
}

namespace app {
struct OmbrivantelView;
}

/// The account menu, the clan hall, the social panel and the settings: one at a time lies above a game's shell.
namespace app::overlays {

/// Takes the place of the open one at once. The social panel opens on its lists.
void open_overlay(OmbrivantelView&, ShellOverlay);
/// The account menu is not reopened while it closes.
void toggle_overlay(OmbrivantelView&, toolkit::Window&, ShellOverlay);
/// Starts the closing animation.
void close_overlay(OmbrivantelView&, toolkit::Window&);
/// Closes at once. Also what ends a closing.
void clear_overlay(OmbrivantelView&);

/// On the active game's page. Nothing happens on the games list or beneath a modal.
void open_settings(OmbrivantelView&);

} // namespace app::overlays
