#pragma once

#include "app/state/client_view.h"

namespace app {

/// The tabs, the account's plaque and the window's buttons.
toolkit::Element render_wc3_titlebar(OmbrivantelView&, toolkit::Window&);

} // namespace app
