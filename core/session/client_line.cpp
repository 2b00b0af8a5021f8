#include "core/session/client_line.h"

#include "system/overloaded.h"

namespace session {

ClientLine::ClientLine(Receiver<SessionCommand> commands, Sender<ClientEvent> events,
                       std::shared_ptr<SignOutLatch> latch)
    : commands_(std::move(commands)), events_(std::move(events)), latch_(std::move(latch))
{
    commands_.on_news([waker = waker_] { waker.wake(); });
}

SessionCommand ClientLine::wait_for_command()
{
    return take_up(commands_.receive());
}

std::optional<SessionCommand> ClientLine::poll_command()
{
    auto received = commands_.try_receive();
    if (!received && received.error() == NoMessage::Empty)
        return std::nullopt;
    return take_up(std::move(received));
}

SessionCommand ClientLine::take_up(Result<SessionCommand, NoMessage> received)
{
    if (!received)
        return SessionCommand::Shutdown{};
    // Even a `Connect` that a running session ignores sets the epoch. The client would otherwise drop all events as
    // stale.
    if (auto const* const connect = received->get_if<SessionCommand::Connect>())
        epoch_ = connect->epoch;
    if (auto const* const sign_out = received->get_if<SessionCommand::SignOut>()) {
        epoch_ = sign_out->epoch;
        latch_->reopen();
    }
    return *std::move(received);
}

void ClientLine::report(ClientEvent event)
{
    event.epoch = epoch_;
    (void)events_.send(std::move(event));
}

bool ClientLine::reaches(Audience const& seen, std::string_view key_there, SessionCommand const& line)
{
    if (!seen.key.empty() && seen.key == key_there)
        return true;
    report(ClientEvent::StatusLine{fmt::format("You are no longer in {}.", seen.name)});
    refuse(line);
    return false;
}

void ClientLine::refuse(SessionCommand const& command)
{
    using Command = SessionCommand;
    auto const refuse_join = [this](std::string const& channel) {
        if (!channel.empty()) // The sign-in joins the first channel without a command of the user.
            report(ClientEvent::LineRefused{"/join " + channel, {}});
    };
    std::visit(
        Overloaded{
            [&](Command::ScrJoin const& join) { refuse_join(join.channel); },
            [&](Command::Wc3Join const& join) { refuse_join(join.channel); },
            [&](Command::SendChat const& line) {
                report(ClientEvent::LineRefused{line.text, line.audience});
            },
            [&](Command::ScrSetStatus const& line) {
                report(ClientEvent::LineRefused{line.status, line.audience});
            },
            [&](Command::Whisper const& whisper) {
                report(ClientEvent::WhisperRefused{whisper.peer, whisper.text, whisper.target, whisper.conversation});
            },
            [](auto const&) {},
        },
        command.value);
}

CoreResult<> ClientLine::settle(SessionCommand command, CoreResult<> const& result)
{
    if (result)
        return {};
    if (result.error().is_closed()) {
        lose(std::move(command));
        return result;
    }
    report(ClientEvent::StatusLine{result.error().to_string()});
    refuse(command);
    return {};
}

void ClientLine::refuse_what_was_lost()
{
    for (auto const& command : std::exchange(lost_, {}))
        refuse(command);
}

CoreResult<SecretBytes> ClientLine::request_web_sign_in(Url start_url, bool fresh_sign_in, ProductKind product)
{
    auto [reply, answers] = Reply<WebSignInReply>::open();
    report(ClientEvent::WebSignIn{{std::move(reply), std::move(start_url), fresh_sign_in, product}});
    auto answer = answers.receive();
    if (!answer)
        return fail(application_closed_error());
    return *std::move(answer);
}

CoreError application_closed_error()
{
    return {CoreError::Transport, "application closed"};
}

} // namespace session
