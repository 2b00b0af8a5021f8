#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The account button, the conversations' tabs, the region for dragging the window, and the window's buttons. The party
/// has no tab.
toolkit::Element render_sc2_top_bar(OmbrivantelView&, toolkit::Window&);

} // namespace app
