#pragma once

#include "app/state/connection_status.h"
#include "app/state/social_model.h"
#include "core/session/audience.h"
#include "core/session/network_thread.h"

namespace app {

using session::Audience;
using session::SessionCommand;

/// A Battle.net account, with the details that a sign-in has reported so far.
struct Account {
    std::optional<std::uint64_t> id;
    std::optional<std::string> name; ///< The BattleTag.
    std::optional<std::uint32_t> region;
};

/// The state that the client has for every game.
struct ProductSession {
    ProductKind product;
    std::optional<session::WorkerHandle> worker; ///< Empty in a preview.
    ConnectionStatus status;

    /// Increased by every connect, cancel and sign-out. The worker stamps each event with the number of its attempt, so
    /// that events of a cancelled attempt can be ignored.
    session::Epoch attempt = 0;
    std::optional<session::Epoch> sign_out_attempt;
    session::Epoch first_attempt = 0; ///< The first attempt since the last sign-out.

    Account account;
    bool account_known = false; ///< The current attempt has reported `account`.
    SocialModel social;

    // Who reads the composer's lines. `app/chat/typing.h` explains the rules.

    /// The audience that the user picked last. If the key is empty, the user is still joining the channel of that name,
    /// or the session's first channel if the name is empty too.
    Audience picked;
    Audience shown;                  ///< The channel or party in view, as of the last frame or key.
    bool composer_paused = false;    ///< Chat lines aren't sent until the user picks an audience again.
    std::vector<std::string> unsent; ///< "Not sent" reports that no transcript has shown yet.

    bool can_chat() const { return !composer_paused && picked == shown; }
    /// Queues a "Not sent" report for the transcript. Does nothing if the line is only white space.
    void report_unsent(std::string_view line, std::string_view audience = {});
    /// Clears the composer's audience and all reports, for another account.
    void forget_lines();

    /// Returns false if there is no running worker.
    bool send(SessionCommand) const;
    /// Sends a whisper to the open conversation. Returns false if the message is empty or no session is running.
    bool send_whisper(std::string_view message);
};

} // namespace app
