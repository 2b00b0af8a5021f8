#pragma once

#include "app/state/client_view.h"

namespace app {

/// Does whatever has fallen due: ends the dialogs' closings, and meets each game's own deadlines.
/// Frames call it to be on time, and the tick does because a minimised window gets no frames. Answers whether
/// anything changed.
bool meet_deadlines(OmbrivantelView&, Instant now);

/// When `meet_deadlines` has something to do next.
std::optional<Instant> next_deadline(OmbrivantelView const&);

} // namespace app
