#pragma once

#include "app/state/connection_status.h"
#include "app/state/social_model.h"
#include "core/session/network_thread.h"

namespace app {

using session::SessionCommand;

/// A Battle.net account, as far as a sign-in has told of it.
struct Account {
    std::optional<std::uint64_t> id;
    std::optional<std::string> name; ///< The BattleTag.
    std::optional<std::uint32_t> region;
};

/// Whom the user has named last: those whom the composer is for, or a person, whose conversation may be closed by now.
enum class TalksTo : std::uint8_t { Nobody, Channel, Person };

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
    TalksTo talks_to = TalksTo::Channel;
    std::vector<UnsentLine> unsent; ///< To be told as soon as there is a place for it.

    /// False if there is no worker to take it.
    bool send(SessionCommand) const;
    /// To the open conversation. Answers whether a running session has taken it.
    bool send_whisper(std::string_view message);
    /// A whisper that was not delivered comes back.
    void take_back_whisper(ConversationId, Addressee const&, std::string const& text);
    /// Unless nothing but white space stood there.
    void keep_unsent(UnsentLine);
};

} // namespace app
