#pragma once
#include "core/session/commands.h"
#include "core/session/events.h"
#include "core/session/sign_out_latch.h"
#include "system/net/stream.h"

namespace session {

/// A network thread's ends of its two channels. Events get the epoch of the last command that brought one.
class ClientLine {
public:
    ClientLine(Receiver<SessionCommand>, Sender<ClientEvent>, std::shared_ptr<SignOutLatch>);

    /// A client that has gone says `Shutdown`, as often as it is asked.
    SessionCommand wait_for_command();
    std::optional<SessionCommand> poll_command();

    /// Woken by each command, for a thread that waits in a socket read.
    net::Waker const& waker() const { return waker_; }

    /// Dropped if the client has gone.
    void report(ClientEvent);
    void report(ConnectionStage stage) { report(ClientEvent::Stage{stage}); }

    // What the user has said, in a `SendChat`, `Whisper` or `ScrSetStatus`. Other commands have no words to give back.

    /// Whether those who are there now are those whom the user saw. If not, the line goes back to the user.
    bool reaches(Audience const& seen, std::string_view key_there, SessionCommand const& line);
    /// Gives the words back to the user.
    void refuse(SessionCommand const&);
    /// For a game that answers each request. A failure is told, and its words are refused; or the connection was lost,
    /// which ends the session, and the words with it.
    CoreResult<> settle(SessionCommand, CoreResult<> const& result);
    /// Keeps what went down with the session until the client knows of its end.
    void lose(SessionCommand command) { lost_.push_back(std::move(command)); }
    void refuse_what_was_lost();

    /// Waits, with no limit, until the client answers or drops the request.
    CoreResult<SecretBytes> request_web_sign_in(Url start_url, bool fresh_sign_in, ProductKind);

private:
    SessionCommand take_up(Result<SessionCommand, NoMessage>);

    Receiver<SessionCommand> commands_;
    Sender<ClientEvent> events_;
    std::shared_ptr<SignOutLatch> latch_;
    net::Waker waker_;
    std::vector<SessionCommand> lost_;
    Epoch epoch_ = 0;
};

/// How whatever is under way ends when the client goes.
CoreError application_closed_error();

} // namespace session
