/*
 * Holds the worker's ends of a session's two channels. Commands are collected on demand, whenever
 * the test sends an event or takes commands.
 */
#include "app/testing/scripted_worker.h"

namespace app {

using session::ClientEvent;
using session::SessionCommand;

session::WorkerHandle ScriptedWorker::start()
{
    auto commands = Channel<SessionCommand>::unbounded();
    auto events = Channel<ClientEvent>::unbounded();
    *this = {};
    commands_ = std::move(commands.receiver);
    events_ = std::move(events.sender);
    return {std::move(commands.sender), std::move(events.receiver)};
}

void ScriptedWorker::send(ClientEvent event)
{
    // Picks up a pending `Connect` or `SignOut` first, so that the event carries its epoch.
    receive_commands();
    event.epoch = epoch_;
    send_as_stamped(std::move(event));
}

void ScriptedWorker::send_as_stamped(ClientEvent event)
{
    (void)events_.value().send(std::move(event));
}

void ScriptedWorker::receive_commands()
{
    if (!commands_)
        return;
    while (auto command = commands_->try_receive()) {
        if (auto const* connect = command->get_if<SessionCommand::Connect>())
            epoch_ = connect->epoch;
        if (auto const* sign_out = command->get_if<SessionCommand::SignOut>())
            epoch_ = sign_out->epoch;
        received_.push_back(std::move(*command));
    }
}

} // namespace app
