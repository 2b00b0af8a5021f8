/*
 * Offers StarCraft II to the app as one table of functions.
 */
#pragma once

#include "app/state/game_surface.h"

namespace app {

GameSurface sc2_surface();

} // namespace app
