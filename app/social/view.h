#pragma once

#include "app/state/client_view.h"

namespace app {

/// The friends-and-whispers panel of the active game, on a backdrop that covers the window.
toolkit::Element render_social_modal(OmbrivantelView&, toolkit::Window const&);

} // namespace app
