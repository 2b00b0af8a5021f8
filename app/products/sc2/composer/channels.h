#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"

namespace app::composer {

/// The suggestions for "/join": the user's groups, groups found by a search, and public channels. Open channels are
/// left out.
ComposerPopupModel channel_completions(Sc2UiState const&, ComposerToken const&);

} // namespace app::composer
