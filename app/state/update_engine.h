#pragma once

#include "system/channel.h"
#include "updater/command.h"

#include <string>

namespace app {

using updater::UpdateCommand;

/// The client's connection to the update engine, which finds, fetches and installs updates on its own thread. The
/// destructor shuts the engine down.
struct UpdateEngine {
    /// Never blocks. If the engine no longer accepts commands, the command is dropped, and the check times out.
    std::function<void(UpdateCommand)> send;
    /// JSON texts for `read_update_event`.
    Receiver<std::string> events;
};

} // namespace app
