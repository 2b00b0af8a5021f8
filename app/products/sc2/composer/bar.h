#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// The foot of the StarCraft II workspace: the composer with its popup, the friends button, and in a party the strip
/// that shows it.
toolkit::Element render_composer_bar(OmbrivantelView&);

} // namespace app
