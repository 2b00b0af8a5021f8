#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// Shows the progress of the active game's connection, with a button to cancel or reconnect.
toolkit::Element render_connection_modal(OmbrivantelView&, toolkit::Window&);

} // namespace app
