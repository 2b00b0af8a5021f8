#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The overlay that is open or closing, if any.
toolkit::Element render_account_overlays(OmbrivantelView&, toolkit::Window&);

/// Lays the overlay and the dialogs that are visible over a screen, as its last children.
toolkit::Element with_dialog_layers(toolkit::Element screen, OmbrivantelView&, toolkit::Window&);

} // namespace app
