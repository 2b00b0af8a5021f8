#pragma once

#include "app/state/client_view.h"

namespace app::dialogs {

/// The key listener of every screen. The topmost dialog or overlay gets the key; with none, the game does.
void handle_key_down(OmbrivantelView&, toolkit::Event const&);

} // namespace app::dialogs
