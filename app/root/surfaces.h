#pragma once

#include "app/state/game_surface.h"

namespace app {

/// A row for each game. Nothing else outside a game's folder knows what is in it.
PerProduct<GameSurface> game_surfaces();

} // namespace app
