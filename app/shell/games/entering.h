#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

/// "ENTERING", the game's name and a bar filled to `progress`, in the middle of its parent.
toolkit::Element render_entering(ProductKind, bool live, float progress);

/// The last picture of the entering transition, for a shell to fade in over. Nothing once the shell has covered it.
toolkit::Element render_curtain(GamesPicker&, toolkit::Window&, AccountStanding const&);

} // namespace app::games_list
