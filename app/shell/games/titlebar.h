#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

inline constexpr float titlebar_height = 34;

/// The bar above the picker: the menu, the refresh control, the account with its sign-out, the window's buttons.
toolkit::Element render_picker_titlebar(GamesContext const&);

} // namespace app::games_list
