#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The notice that is visible, or else the DISCONNECTED dialog of the shown game. One of them has to be.
toolkit::Element render_warning_modal(OmbrivantelView&, toolkit::Window&);

} // namespace app
