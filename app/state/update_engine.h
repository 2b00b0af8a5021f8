#pragma once

#include "system/channel.h"

#include <atomic>
#include <string>

namespace app {

enum class UpdateCommand : std::uint8_t { Check, Proceed, Dismiss };

/// The client's ends of what finds, fetches and installs updates on a thread of its own.
struct UpdateEngine {
    Sender<UpdateCommand> commands;
    /// Stops a long step, which would not get to read a command.
    std::shared_ptr<std::atomic_bool> cancel;
    /// As `read_update_event` takes them.
    Receiver<std::string> events;

    /// A command that the engine no longer takes is dropped: the check then ends by its time limit.
    void send(UpdateCommand command) const
    {
        cancel->store(command == UpdateCommand::Dismiss);
        (void)commands.send(command);
    }
};

} // namespace app
