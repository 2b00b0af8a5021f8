#pragma once

#include "app/state/client_view.h"

namespace app {

/// Handles all deadlines that are due, such as the end of a dialog's closing animation, and those of each game.
/// Called for each frame, and by `controller_tick` because a minimised window draws no frames. Returns whether anything
/// changed.
bool meet_deadlines(OmbrivantelView&, Instant now);

/// When `meet_deadlines` has something to do next.
std::optional<Instant> next_deadline(OmbrivantelView const&);

} // namespace app
