#pragma once

#include "system/channel.h"
#include "updater/command.h"

#include <string>

namespace app {

using updater::UpdateCommand;

/// The client's ends of what finds, fetches and installs updates on a thread of its own. Dropping it shuts that down.
struct UpdateEngine {
    /// Never waits. A command that the engine no longer takes is dropped: the check then ends by its time limit.
    std::function<void(UpdateCommand)> send;
    /// As `read_update_event` takes them.
    Receiver<std::string> events;
};

} // namespace app
