#pragma once

#include "app/state/client_view.h"

namespace app {

/// The switch in the settings. Tells the user of an "off" that can't be stored; quitting tries that again.
void toggle_live_link(OmbrivantelView&);

/// At a sign-out. The next account's sessions are published only if the link is switched on anew, and on a new page.
void end_live_link(OmbrivantelView&);

} // namespace app
