/*
 * Declares the builder of the per-game surfaces that a client's view takes.
 */
#pragma once

#include "app/state/game_surface.h"

namespace app {

PerProduct<GameSurface> game_surfaces();

} // namespace app
