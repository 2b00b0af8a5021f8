#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app::composer {

constexpr float party_strip_height = 38;

/// The members of the party, shown above the composer.
toolkit::Element party_strip(OmbrivantelView&, OpenChannel const& party);

/// The "PARTY" chip in the composer, shown while plain lines go to the party. A click on the chip ends that.
toolkit::Element party_token(OmbrivantelView&);

} // namespace app::composer
