#pragma once

#include "app/state/client_view.h"

namespace app {

/// Starts each game and its worker, and connects the leading one. A preview gets samples instead.
OmbrivantelView& start_up(OmbrivantelView&);

} // namespace app
