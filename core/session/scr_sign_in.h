#pragma once
#include "core/session/worker.h"

namespace session {

/// Signs in to StarCraft: Remastered and runs its session to the end.
CoreResult<> sign_in_scr(Worker&, ConnectRequest const&);

} // namespace session
