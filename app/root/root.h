#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// One frame of the main window: the games list or the shell of the game that was entered, and the dialogs above it.
toolkit::Element render_client(OmbrivantelView&, toolkit::Window&);

} // namespace app
