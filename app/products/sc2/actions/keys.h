#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// A key in the StarCraft II window with nothing above it: copies from the transcript, moves in the roster or the
/// popup, or submits the composer. Answers whether it was taken.
bool handle_sc2_key(OmbrivantelView&, toolkit::Event const&);

} // namespace app
