#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

/// The title bar over the picker. It asks for another frame only while something on it moves.
toolkit::Element render_games_screen(GamesContext const&);

/// The window's outermost box while it shows the games screen or the design board, which hears their keys.
toolkit::Element games_wrapper(GamesContext const&, toolkit::Element content);

} // namespace app::games_list
