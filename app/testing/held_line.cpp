/*
 * Takes over a network thread's ends of its two channels and hands out new ones, so that commands
 * and events stop here until a test moves them on. lay_to comes first, since passing anything on
 * opens optionals that it fills. After hang_up, nothing may be given to the thread or read from
 * it.
 */
#include "app/testing/held_line.h"

namespace app {

using session::ConnectionStage;

session::WorkerHandle HeldLine::lay_to(session::WorkerHandle thread)
{
    auto commands = Channel<Command>::unbounded();
    auto events = Channel<Event>::unbounded();
    from_window_ = std::move(commands.receiver);
    to_window_ = std::move(events.sender);
    to_thread_ = std::move(thread.commands);
    from_thread_ = std::move(thread.events);
    return {std::move(commands.sender), std::move(events.receiver), std::move(thread.thread),
            std::move(thread.forget_account)};
}

void HeldLine::hang_up()
{
    to_thread_.reset();
    from_thread_.reset();
}

std::optional<HeldLine::Command> HeldLine::next_command()
{
    auto command = from_window_->try_receive();
    return command ? std::optional(*std::move(command)) : std::nullopt;
}

void HeldLine::give(Command command)
{
    // Asked before the command is moved away. A Connect during a running session doesn't count.
    connecting_ |= command.is<Command::Connect>() && !connected_;
    (void)to_thread_->send(std::move(command));
}

std::optional<HeldLine::Event> HeldLine::next_event()
{
    auto event = from_thread_->try_receive();
    if (!event)
        return std::nullopt;
    follow(*event);
    return *std::move(event);
}

HeldLine::Event HeldLine::await_event()
{
    constexpr Duration hang = 60s;
    auto event = from_thread_->receive_within(hang);
    if (!event)
        throw std::runtime_error("a network thread says nothing more");
    follow(*event);
    return *std::move(event);
}

void HeldLine::follow(Event const& event)
{
    auto const* const stage = event.get_if<Event::Stage>();
    if (!stage)
        return;
    // A sign-in outlasts the stages in between: after Connect, one that is neither Done nor
    // Offline leaves connecting_ true, and either of those two clears it.
    connected_ = stage->stage == ConnectionStage::Done;
    connecting_ &= !connected_ && stage->stage != ConnectionStage::Offline;
}

void HeldLine::tell(Event event)
{
    (void)to_window_->send(std::move(event));
}

} // namespace app
