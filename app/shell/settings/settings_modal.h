#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// A page of backgrounds for each game and one of switches, beside the buttons that turn to them.
toolkit::Element render_settings_modal(OmbrivantelView&, toolkit::Window&);

} // namespace app
