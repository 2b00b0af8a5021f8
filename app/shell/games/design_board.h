#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

/// A page for designers: the game card in each of its states, one after the other, and in all three palettes.
toolkit::Element render_design_board(GamesContext const&);

} // namespace app::games_list
