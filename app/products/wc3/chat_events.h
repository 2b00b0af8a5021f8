#pragma once

#include "app/state/client_view.h"

namespace app {

/// Returns whether a new frame is needed.
bool apply_wc3_event(OmbrivantelView&, session::ClientEvent);

/// Adds an alert to the selected tab and scrolls to it. Returns false if there is no such tab or it is closing.
bool push_line(OmbrivantelView&, std::string const& text);

} // namespace app
