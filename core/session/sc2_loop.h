#pragma once
#include "core/games/sc2/chat/session.h"
#include "core/session/worker.h"

namespace session {

/// Passes on what happened while joining, reports `Done`, and then carries commands to the chat and its events to the
/// client until one of them ends it. It sleeps in the socket's read, from which a command or a due chore wakes it.
CoreResult<> run_sc2_session(Worker&, sc2::chat::ChatSignIn, LiveFeedRecorder&);

} // namespace session
