#pragma once

#include "app/state/game_surface.h"

namespace app {

GameSurface wc3_surface();

} // namespace app
