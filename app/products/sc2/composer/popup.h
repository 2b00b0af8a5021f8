#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app::composer {

/// The completion popup, a child of the composer's row. Floats above that row, `raised_by` pixels higher than usual.
/// Empty while no popup is open or fading out.
toolkit::Element render_composer_popup(OmbrivantelView&, float raised_by);

} // namespace app::composer
