#pragma once

#include "updater/worker.h"

#include <thread>

namespace updater {

/// Runs the update worker on its own thread. Only one thread may use this handle. Only the destructor blocks: it
/// cancels the running step and waits for the worker to end.
class UpdateEngine {
public:
    /// The event channel closes when the worker has ended.
    static UpdateEngine start(UpdaterConfig, EventSender events);

    UpdateEngine(UpdateEngine&&) = default;
    ~UpdateEngine();

    /// `Dismiss` and `Shutdown` cancel all commands that were sent before them, and none that is sent later.
    void send(UpdateCommand);

private:
    UpdateEngine(Sender<Order> orders, std::jthread thread) : orders_(std::move(orders)), thread_(std::move(thread)) {}

    Sender<Order> orders_;
    std::stop_source cancel_;
    std::jthread thread_;
};

} // namespace updater
