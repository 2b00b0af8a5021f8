#pragma once

#include "app/state/client_view.h"

namespace app {

/// Updates the view's time-dependent state for a frame: advances the connection's progress bar, handles the deadlines
/// that are due and ends finished animations. Returns whether an animation needs another frame.
bool advance_frame(OmbrivantelView&, Instant now);

} // namespace app
