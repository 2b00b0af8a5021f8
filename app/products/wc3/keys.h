#pragma once

#include "app/state/client_view.h"

namespace app {

/// Returns whether the key was handled.
bool handle_wc3_key(OmbrivantelView&, toolkit::Event const&);

/// Shows the tab, and picks it as the composer's audience.
void pick_tab(OmbrivantelView&, std::size_t position);

} // namespace app
