#pragma once

#include "app/state/client_view.h"

namespace app {

/// The friends-and-whispers panel of the active game, on a backdrop that covers the window.
toolkit::Element render_social_modal(OmbrivantelView&, toolkit::Window const&);

/// Gives the keys back to the composer at once, so that the next line loses none of its letters.
void close_social_panel(OmbrivantelView&, toolkit::Window&);

} // namespace app
