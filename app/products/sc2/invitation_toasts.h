#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// A card for each invitation to a group, the newest nearest to the corner. Nothing if there is none.
toolkit::Element render_invitation_toasts(OmbrivantelView&);

} // namespace app
