#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// Where the update stands, its release notes, and the two things that can be done about it.
toolkit::Element render_update_dialog(OmbrivantelView&, toolkit::Window&);

} // namespace app
