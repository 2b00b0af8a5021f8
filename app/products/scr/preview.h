#pragma once

#include "app/state/client_view.h"

namespace app {

/// Shows the game on a sample channel, with the friends panel open.
void show_remastered_social(OmbrivantelView&);

} // namespace app
