#pragma once

#include "app/state/client_view.h"

namespace app {

/// Answers whether there is anything new to draw.
bool apply_wc3_event(OmbrivantelView&, session::ClientEvent);

/// Writes an alert into the selected tab, and brings it into view. Answers whether there is such a tab.
bool push_line(OmbrivantelView&, std::string const& text);

} // namespace app
