#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The active game's window, fading in over `curtain` if there is one. The returned element handles the keys; callers
/// add overlays as further children.
toolkit::Element render_game_frame(OmbrivantelView&, toolkit::Window&, toolkit::Element curtain);

} // namespace app
