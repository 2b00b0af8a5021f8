#pragma once

#include "app/state/client_view.h"

namespace app {

/// Turns what a game's worker reports into state, whether or not that game is the active one. Answers
/// whether anything changed.
bool handle_client_event(OmbrivantelView&, ProductKind, session::ClientEvent);

} // namespace app
