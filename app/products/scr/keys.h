#pragma once

#include "app/state/client_view.h"

namespace app {

/// Returns whether the key was handled.
bool handle_scr_key(OmbrivantelView&, toolkit::Event const&);

} // namespace app
