/*
 * Passes commands from the owner's thread to the worker thread through a channel, each with a stop
 * token through which a later command can cancel it.
 */
#include "updater/engine.h"

#include "system/thread.h"

namespace updater {

UpdateEngine UpdateEngine::start(UpdaterConfig config, EventSender events)
try {
    auto channel = Channel<Order>::unbounded();
    auto work = [config = std::move(config), orders = std::move(channel.receiver),
                 events = std::move(events)]() mutable {
        name_this_thread("ombrivantel-updater");
        run_update_worker(config, std::move(orders), events);
    };
    return {std::move(channel.sender), std::jthread(std::move(work))};
} catch (std::system_error const&) {
    panic("the updater worker thread must start");
}

UpdateEngine::~UpdateEngine()
{
    // A moved-from handle has no thread to stop. Otherwise `thread_`, the last member, is
    // destroyed first and joins the worker while the other members still exist.
    if (thread_.joinable())
        send(UpdateCommand::Shutdown);
}

void UpdateEngine::send(UpdateCommand command)
{
    if (command >= UpdateCommand::Dismiss)
        std::exchange(cancel_, {}).request_stop();
    orders_.send({command, cancel_.get_token()});
}

} // namespace updater
