#pragma once
#include "core/games/sc2/chat/session.h"
#include "core/session/worker.h"

namespace session {

/// Reports the events of the sign-in and the stage `Done`, then passes commands to the chat and events to the client
/// until the session ends. While idle, the thread waits in a socket read, which ends for a command or a due task.
CoreResult<> run_sc2_session(Worker&, sc2::chat::ChatSignIn, LiveFeedRecorder&);

} // namespace session
