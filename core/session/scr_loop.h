#pragma once
#include "core/games/scr/client.h"
#include "core/session/worker.h"

namespace session {

/// Reports the joined channel and the stage `Done`, then passes commands to the chat and events to the client until the
/// session ends.
CoreResult<> run_scr_session(Worker&, scr::ScrClient, LiveFeedRecorder&);

} // namespace session
