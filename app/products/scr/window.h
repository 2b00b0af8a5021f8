#pragma once

#include "app/state/client_view.h"

namespace app {

toolkit::Element render_scr_window(OmbrivantelView&, toolkit::Window&);

} // namespace app
