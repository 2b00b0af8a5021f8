#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The active game's window, fading in over the `curtain` if there is one. It hears the keys. Overlays are added to the
/// result as further children.
toolkit::Element render_game_frame(OmbrivantelView&, toolkit::Window&, toolkit::Element curtain);

} // namespace app
