#pragma once

#include "toolkit/element.h"

namespace app {

struct OmbrivantelView;

/// The active game's account menu below its button, on a transparent cover that closes the menu when clicked.
toolkit::Element render_account_menu(OmbrivantelView&);

} // namespace app
