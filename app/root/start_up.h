#pragma once

#include "app/state/client_view.h"

namespace app {

/// Starts the games and their workers, then connects `leading_product`. A preview gets sample data instead of workers.
OmbrivantelView& start_up(OmbrivantelView&);

} // namespace app
