#pragma once

#include "updater/worker.h"

#include <thread>

namespace updater {

/// The handle on the thread that finds, fetches and hands over updates. It belongs to one thread, and no command
/// waits. Dropping it cancels the running step and waits for the thread to end.
class UpdateEngine {
public:
    /// The events' channel closes when the thread has ended.
    static UpdateEngine start(UpdaterConfig, EventSender events);

    UpdateEngine(UpdateEngine&&) = default;
    ~UpdateEngine();

    /// `Dismiss` and `Shutdown` cancel all that was asked for before them, and nothing that is asked for later.
    void send(UpdateCommand);

private:
    UpdateEngine(Sender<Order> orders, std::jthread thread) : orders_(std::move(orders)), thread_(std::move(thread)) {}

    Sender<Order> orders_;
    std::stop_source cancel_;
    std::jthread thread_;
};

} // namespace updater
