#pragma once

#include "updater/staging.h"

namespace updater {

/// Writes an install plan into a new session folder and starts a copy of the update agent with that plan. On success,
/// the agent keeps running and waits for this process to end. After a failure or a cancellation, no agent is left
/// running.
UpdateResult<> hand_off_install(UpdaterConfig const&, StagedUpdate const&, std::stop_token cancel);

} // namespace updater
