#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"

namespace app::composer {

/// What "/join" offers: the user's groups, the groups that a search found and the public channels, less those that
/// are open.
ComposerPopupModel channel_completions(Sc2UiState const&, ComposerToken const&);

} // namespace app::composer
