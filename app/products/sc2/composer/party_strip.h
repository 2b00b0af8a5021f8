#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app::composer {

constexpr float party_strip_height = 38;

/// Who is in the party, above the composer.
toolkit::Element party_strip(OmbrivantelView&, OpenChannel const& party);

/// The chip in the composer that says that lines go to the party. A click ends that.
toolkit::Element party_token(OmbrivantelView&);

} // namespace app::composer
