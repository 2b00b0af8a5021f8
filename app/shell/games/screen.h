#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

/// The games picker below its title bar. Requests another frame only while something is animated.
toolkit::Element render_games_screen(GamesContext const&);

/// The outermost element around the games screen or the design board. Handles their keys.
toolkit::Element games_wrapper(GamesContext const&, toolkit::Element content);

} // namespace app::games_list
