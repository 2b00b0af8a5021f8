#pragma once
#include "core/session/worker.h"

namespace session {

/// Signs in to Warcraft III and runs its session to the end.
CoreResult<> sign_in_wc3(Worker&, ConnectRequest const&);

} // namespace session
