#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

/// "ENTERING", the game's name and a bar filled to `progress`, in the middle of its parent.
toolkit::Element render_entering(ProductKind, bool live, float progress);

/// The last frame of the entering transition, drawn beneath a game's shell while the shell fades in. Empty afterwards.
toolkit::Element render_curtain(GamesPicker&, toolkit::Window&, AccountStanding const&);

} // namespace app::games_list
