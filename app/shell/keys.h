#pragma once

#include "app/state/client_view.h"

namespace app::dialogs {

/// The key listener of every screen. The key goes to the topmost dialog or overlay, or else to the game.
void handle_key_down(OmbrivantelView&, toolkit::Event const&);

} // namespace app::dialogs
