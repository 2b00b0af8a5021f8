#pragma once

#include "core/session/network_thread.h"

namespace app {

/// A game's network thread, played by a test.
class ScriptedWorker {
public:
    /// The client's ends of fresh channels.
    session::WorkerHandle start();

    /// Stamped, as a real worker would, with the number of the last `Connect` or `SignOut` that it was sent.
    void send(session::ClientEvent);
    /// With the number that it carries: a late word of an earlier attempt.
    void send_as_stamped(session::ClientEvent);

    /// Ends the thread: commands are refused from now on.
    void end() { commands_.reset(); }

    /// The commands of one kind that have come since those of this kind were last taken.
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
