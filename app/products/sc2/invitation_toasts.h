#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// A card for each group invitation, with the newest at the bottom. Empty if there is none.
toolkit::Element render_invitation_toasts(OmbrivantelView&);

} // namespace app
