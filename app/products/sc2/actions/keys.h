#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// Handles a key while nothing covers the StarCraft II window: copies from the transcript, moves the selection in the
/// roster or the popup, or submits the composer. Returns whether the key was handled.
bool handle_sc2_key(OmbrivantelView&, toolkit::Event const&);

} // namespace app
