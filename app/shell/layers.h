#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The overlay that is open or closing, if any.
toolkit::Element render_account_overlays(OmbrivantelView&, toolkit::Window&);

/// Adds the visible overlay and dialogs to a screen, as its last and topmost children.
toolkit::Element with_dialog_layers(toolkit::Element screen, OmbrivantelView&, toolkit::Window&);

} // namespace app
