#pragma once
#include "core/games/wc3/session.h"
#include "core/session/worker.h"

namespace session {

/// Stores the newest cookie that the service has sent since the last call, unless the user has signed out.
CoreResult<> keep_cookie(Worker&, wc3::Wc3ClassicSession&);

/// Reports the events of the sign-in and the stage `Done`, then passes commands to the service and events to the client
/// until the session ends.
CoreResult<> run_wc3_session(Worker&, wc3::Wc3ClassicSession, LiveFeedRecorder&);

} // namespace session
