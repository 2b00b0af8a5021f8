#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The StarCraft II window: tabs, transcript, roster and composer, fading in over the `curtain` if there is one.
/// Overlays are added to the result as further children.
toolkit::Element render_sc2_shell(OmbrivantelView&, toolkit::Window&, toolkit::Element curtain);

} // namespace app
