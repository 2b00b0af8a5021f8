#pragma once

#include "app/state/client_view.h"

namespace app {

/// Answers whether the key was taken.
bool handle_wc3_key(OmbrivantelView&, toolkit::Event const&);

/// Shows the tab, and picks it as the composer's audience.
void pick_tab(OmbrivantelView&, std::size_t position);

} // namespace app
