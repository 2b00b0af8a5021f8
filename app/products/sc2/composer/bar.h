#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// The bottom bar of the StarCraft II window: the composer with its popup, the friends button and, in a party, the
/// party strip.
toolkit::Element render_composer_bar(OmbrivantelView&);

} // namespace app
