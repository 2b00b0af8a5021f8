#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The settings: a page of chat backgrounds for each game and a page of switches, with a button for each page.
toolkit::Element render_settings_modal(OmbrivantelView&, toolkit::Window&);

} // namespace app
