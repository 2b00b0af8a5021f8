#pragma once

#include "toolkit/window.h"

namespace app {

struct OmbrivantelView;

/// The account button, a tab for each conversation but the party, room to drag the window by, and its buttons.
toolkit::Element render_sc2_top_bar(OmbrivantelView&, toolkit::Window&);

} // namespace app
