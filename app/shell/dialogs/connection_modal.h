#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// How far the active game's connection has come, with a button to cancel it or to try again.
toolkit::Element render_connection_modal(OmbrivantelView&, toolkit::Window&);

} // namespace app
