#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// A page that fills the window and shows the shared modal. Keys 1 to 3 choose its style, O and C open and close it,
/// X toggles its alarm style and R reduced motion.
toolkit::Element render_modal_preview(OmbrivantelView&, toolkit::Window&);

} // namespace app
