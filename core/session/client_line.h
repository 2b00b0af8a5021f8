#pragma once
#include "core/session/commands.h"
#include "core/session/events.h"
#include "core/session/sign_out_latch.h"
#include "system/net/stream.h"

namespace session {

/// A network thread's ends of its command and event channels. Events get the epoch of the last command that had one.
class ClientLine {
public:
    ClientLine(Receiver<SessionCommand>, Sender<ClientEvent>, std::shared_ptr<SignOutLatch>);

    /// Returns `Shutdown` on every call once the client is gone.
    SessionCommand wait_for_command();
    std::optional<SessionCommand> poll_command();

    /// Woken by each command, for a thread that waits in a socket read.
    net::Waker const& waker() const { return waker_; }

    /// Drops the event if the client is gone.
    void report(ClientEvent);
    void report(ConnectionStage stage) { report(ClientEvent::Stage{stage}); }

    // For undelivered lines of the user: a `SendChat`, `Whisper`, `ScrSetStatus`, `ScrJoin` or `Wc3Join`. Other
    // commands are dropped.

    /// Whether the present audience is the one that the user saw. If not, refuses the line.
    bool reaches(Audience const& seen, std::string_view key_there, SessionCommand const& line);
    /// Reports the line as `LineRefused` or `WhisperRefused`.
    void refuse(SessionCommand const&);
    /// Handles the result of a command, for games whose service replies to each request. After a failure, reports the
    /// error and refuses the line. If the connection was lost, calls `lose` instead and returns the error, which ends
    /// the session.
    CoreResult<> settle(SessionCommand, CoreResult<> const& result);
    /// Keeps a line that was lost with the connection. `refuse_what_was_lost` refuses the line once the session has
    /// ended.
    void lose(SessionCommand command) { lost_.push_back(std::move(command)); }
    void refuse_what_was_lost();

    /// Waits without a timeout until the client answers or drops the request.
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

/// The error with which requests and sessions end once the client is gone.
CoreError application_closed_error();

} // namespace session
