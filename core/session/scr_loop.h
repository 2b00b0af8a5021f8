#pragma once
#include "core/games/scr/client.h"
#include "core/session/worker.h"

namespace session {

/// Tells the client the channel that has been joined and `Done`, then passes commands one way and events the other
/// until the session ends.
CoreResult<> run_scr_session(Worker&, scr::ScrClient, LiveFeedRecorder&);

} // namespace session
