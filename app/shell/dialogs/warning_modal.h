#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// Shows the view's warning notice. There has to be one.
toolkit::Element render_warning_modal(OmbrivantelView&, toolkit::Window&);

} // namespace app
