#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app::composer {

/// The completion popup, open or fading out, for the composer's row; nothing if there is none. It floats above that
/// row, and `raised_by` pixels higher still.
toolkit::Element render_composer_popup(OmbrivantelView&, float raised_by);

} // namespace app::composer
