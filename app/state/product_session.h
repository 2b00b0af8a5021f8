#pragma once

#include "app/state/connection_status.h"
#include "app/state/social_model.h"
#include "core/session/audience.h"
#include "core/session/network_thread.h"

namespace app {

using session::Audience;
using session::SessionCommand;

/// A Battle.net account, as far as a sign-in has told of it.
struct Account {
    std::optional<std::uint64_t> id;
    std::optional<std::string> name; ///< The BattleTag.
    std::optional<std::uint32_t> region;
};

/// What the client holds for each game, whichever it is.
struct ProductSession {
    ProductKind product;
    std::optional<session::WorkerHandle> worker; ///< None in a preview.
    ConnectionStatus status;

    /// Raised by every connect, cancel and sign-out. The worker stamps its events with the number that it has taken
    /// up, so that those of an attempt that was given up can't undo what came after.
    session::Epoch attempt = 0;
    std::optional<session::Epoch> sign_out_attempt;
    session::Epoch first_attempt = 0; ///< Of those since the last sign-out.

    Account account;
    bool account_known = false; ///< This attempt has reported it.
    SocialModel social;

    // Who reads the composer's lines: `app/chat/typing.h` has the rule.
    Audience picked;                 ///< Without a key: the channel of that name, once it is entered, or the first one.
    Audience shown;                  ///< The channel or party in view, as of the last frame or key.
    bool composer_paused = false;    ///< The user has turned to somebody else.
    std::vector<std::string> unsent; ///< Reports of lines that reached nobody, until a transcript takes them.

    bool can_chat() const { return !composer_paused && picked == shown; }
    /// Does nothing for white space.
    void report_unsent(std::string_view line, std::string_view audience = {});
    /// For another account.
    void forget_lines();

    /// False if there is no worker to take it.
    bool send(SessionCommand) const;
    /// To the open conversation. Returns whether a running session has taken it.
    bool send_whisper(std::string_view message);
};

} // namespace app
