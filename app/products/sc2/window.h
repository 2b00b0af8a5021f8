#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The StarCraft II window: tabs, transcript, roster and composer.
toolkit::Element render_sc2_window(OmbrivantelView&, toolkit::Window&);

} // namespace app
