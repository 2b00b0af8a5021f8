#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The visible notice, or else the DISCONNECTED dialog of the shown game. Call this only while `warning_visible`.
toolkit::Element render_warning_modal(OmbrivantelView&, toolkit::Window&);

} // namespace app
