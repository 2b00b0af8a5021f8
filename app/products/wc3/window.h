#pragma once

#include "app/state/client_view.h"

namespace app {

toolkit::Element render_wc3_window(OmbrivantelView&, toolkit::Window&);

} // namespace app
