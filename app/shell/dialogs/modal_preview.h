#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// A page that fills the window and shows the shared modal. Keys 1 to 3 choose its style, O and C open and close it,
/// X dresses it for an alarm and R reduces its motion.
toolkit::Element render_modal_preview(OmbrivantelView&, toolkit::Window&);

} // namespace app
