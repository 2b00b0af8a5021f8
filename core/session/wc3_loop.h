#pragma once
#include "core/games/wc3/session.h"
#include "core/session/worker.h"

namespace session {

/// Stores the newest cookie that the service has sent since the last time, unless the user has signed out.
CoreResult<> keep_cookie(Worker&, wc3::Wc3ClassicSession&);

/// Reports what the sign-in has seen and the stage `Done`, then serves commands and the connection until one of them
/// ends the session.
CoreResult<> run_wc3_session(Worker&, wc3::Wc3ClassicSession, LiveFeedRecorder&);

} // namespace session
