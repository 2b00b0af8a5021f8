#pragma once

#include "app/state/client_view.h"

namespace app {

/// Applies an event from a game's worker to the client's state, whether or not that game is the active one. Returns
/// whether anything changed.
bool handle_client_event(OmbrivantelView&, ProductKind, session::ClientEvent);

} // namespace app
