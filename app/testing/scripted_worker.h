#pragma once

#include "core/session/network_thread.h"

namespace app {

/// Replaces a game's network thread, so that a test can send events and read commands.
class ScriptedWorker {
public:
    /// Opens new command and event channels, and returns the client's ends.
    session::WorkerHandle start();

    /// Sends an event with the epoch of the last received `Connect` or `SignOut`, as a real worker does.
    void send(session::ClientEvent);
    /// Sends an event with its own epoch, such as a late event of an earlier attempt.
    void send_as_stamped(session::ClientEvent);

    /// Ends the thread: commands are refused from now on.
    void end() { commands_.reset(); }

    /// Returns the commands of one kind that were received since the last call for that kind.
    template <class Kind>
    std::vector<Kind> take()
    {
        receive_commands();
        std::vector<Kind> taken;
        for (auto& command : received_)
            if (auto* const wanted = std::get_if<Kind>(&command.value))
                taken.push_back(std::move(*wanted));
        std::erase_if(received_, [](session::SessionCommand const& command) { return command.is<Kind>(); });
        return taken;
    }

private:
    void receive_commands();

    std::optional<Receiver<session::SessionCommand>> commands_;
    std::optional<Sender<session::ClientEvent>> events_;
    std::vector<session::SessionCommand> received_;
    session::Epoch epoch_ = 0;
};

} // namespace app
