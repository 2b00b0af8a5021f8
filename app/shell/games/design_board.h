#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

/// A page for designers: the game card in each of its states, one after the other, and in all three palettes.
toolkit::Element render_design_board(GamesContext const&);

/// When the board goes on to the next state by itself. Never, where there is no board.
std::optional<Instant> next_board_step(GamesPicker const&);

} // namespace app::games_list
