#pragma once

#include "app/state/client_view.h"

namespace app {

/// Restores the tabs, starts a worker for each game and connects StarCraft II. A preview gets samples instead.
OmbrivantelView& start_up(OmbrivantelView&);

} // namespace app
