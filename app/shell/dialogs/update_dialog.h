#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// Shows the progress of an update and its release notes, with a button for the next step and one to cancel or close.
toolkit::Element render_update_dialog(OmbrivantelView&, toolkit::Window&);

} // namespace app
