#pragma once

#include "app/state/game_surface.h"

namespace app {

GameSurface scr_surface();

} // namespace app
