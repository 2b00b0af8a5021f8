#pragma once

#include "core/session/network_thread.h"

namespace app {

/// Lies between the client's window and one of its network threads, and holds what either says until it is passed on.
/// Where a real window or thread is late by chance, a test so decides who knows of what.
class HeldLine {
public:
    using Command = session::SessionCommand;
    using Event = session::ClientEvent;

    /// Answers the window's end.
    session::WorkerHandle lay_to(session::WorkerHandle thread);
    /// Lets the thread end.
    void hang_up();

    /// What the window has said. Nothing if that is all.
    std::optional<Command> next_command();
    void give(Command);

    /// What the thread has said. Nothing if that is all so far.
    std::optional<Event> next_event();
    /// The same, but waits for it.
    Event await_event();
    void tell(Event);

    /// Whether a session runs, as far as the thread has said.
    bool connected() const { return connected_; }
    /// A sign-in has been asked for, and hasn't ended yet.
    bool connecting() const { return connecting_; }

private:
    void follow(Event const&);

    std::optional<Sender<Command>> to_thread_;
    std::optional<Receiver<Event>> from_thread_;
    std::optional<Receiver<Command>> from_window_;
    std::optional<Sender<Event>> to_window_;
    bool connected_ = false;
    bool connecting_ = false;
};

} // namespace app
