#pragma once

#include "updater/staging.h"

namespace updater {

/// Starts a copy of the agent on a plan, in a new session folder. On success the agent runs on by itself and waits for
/// this process to end; after a failure or a cancellation it is gone.
UpdateResult<> hand_off_install(UpdaterConfig const&, StagedUpdate const&, std::stop_token cancel);

} // namespace updater
