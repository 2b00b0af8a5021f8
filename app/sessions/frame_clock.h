#pragma once

#include "app/state/client_view.h"

namespace app {

/// Brings the view's timed state up to a frame's instant: moves the connection's progress bar, meets the deadlines
/// and forgets the motions that have ended. Answers whether anything still moves, and so needs another frame.
bool advance_frame(OmbrivantelView&, Instant now);

} // namespace app
