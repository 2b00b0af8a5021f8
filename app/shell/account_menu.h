#pragma once

#include "toolkit/element.h"

namespace app {

struct OmbrivantelView;

/// The active game's account menu below its button, on a clear cover that closes it when clicked.
toolkit::Element render_account_menu(OmbrivantelView&);

} // namespace app
