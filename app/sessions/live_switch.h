#pragma once

#include "app/state/client_view.h"

namespace app {

/// Handles the Live switch in the settings. If switching off can't be stored, shows a notice, and the client tries to
/// store it again at exit.
void toggle_live_link(OmbrivantelView&);

/// Switches the Live link off at sign-out and forgets its page. If the next account switches it on, it gets a new page.
void end_live_link(OmbrivantelView&);

} // namespace app
