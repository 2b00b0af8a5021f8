#pragma once

#include "app/state/client_view.h"

namespace app {

/// The friends-and-whispers panel of the active game, on a backdrop that covers the window.
toolkit::Element render_social_modal(OmbrivantelView&, toolkit::Window const&);

/// Gives the keys back to the composer at once, so that the next line loses none of its letters.
void close_social_panel(OmbrivantelView&, toolkit::Window&);

/// Not while anything covers the window, nor while the panel closes: the roster that it lays bare under a resting
/// pointer would take the keys that the composer has just been given.
bool pointer_may_take_keys(OmbrivantelView const&);

} // namespace app
