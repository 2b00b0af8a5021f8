#pragma once
#include "core/conversation_id.h"
#include "core/games/sc2/conversation_key.h"
#include "core/session/audience.h"
#include "core/session/epoch.h"
#include "core/whisper_target.h"
#include "system/secret.h"

#include <concepts>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace session {

struct ConnectRequest {
    /// The account that the client is signed in to. A sign-in that leads to another one fails.
    std::optional<std::uint64_t> authoritative_account_id;
    /// The StarCraft II conversations to join.
    std::vector<sc2::ConversationKey> rejoin;
    /// The conversations that each account had open last, since the account is not known before the sign-in.
    std::map<std::uint64_t, std::vector<sc2::ConversationKey>> open_before;
    /// The name of `authoritative_account_id`, for the error after a sign-in to another account.
    std::optional<std::string> authoritative_battle_tag;
    /// Go to the web sign-in without offering the cached credential.
    bool fresh_sign_in = false;

    /// Returns the conversations for this account to join. Only the account that had them open joins private channels
    /// and groups. Without `open_before`, as in older settings, `rejoin` is taken as it is.
    std::vector<sc2::ConversationKey> rejoin_as(std::uint64_t account_id) const;
};

/// A command of the client to a network thread: `commands.send(SessionCommand::Leave{slot})`. Commands that don't apply
/// to the game, or need a session when none runs, are dropped. But a user's line is either delivered or comes back as
/// refused; only a sign-out drops it.
///
/// A slot may belong to another channel by the time a command is handled. So commands with the user's lines or
/// decisions also name the audience that the user saw, and are carried out for that audience or not at all.
struct SessionCommand {
    struct Connect {
        ConnectRequest request;
        Epoch epoch = 0;
    };
    struct InstallCredential {
        SecretBytes credential;
    };
    struct Disconnect {};
    struct SignOut {
        Epoch epoch = 0;
    };
    struct Join {
        sc2::ConversationKey key;
    };
    struct ScrJoin {
        std::string channel;
    };
    struct ScrSetStatus {
        std::string status;
        Audience audience; ///< The key is empty if the line names its recipient itself.
    };
    struct Wc3Join {
        std::string channel;
    };
    struct Leave {
        std::uint8_t slot = 0;
        Audience audience;
    };
    struct SendChat {
        std::string text;
        std::uint8_t slot = 0;
        Audience audience;
    };
    struct Whisper {
        /// The recipient's name as the user addressed them.
        std::string peer;
        std::string text;
        WhisperTarget target;
        ConversationId conversation = 0;
    };
    struct AnswerClubInvitation {
        std::uint32_t invitation_id = 0;
        bool accept = false;
    };
    struct AnswerPartyInvitation {
        bool accept = false;
        std::uint8_t slot = 0;
        std::uint64_t party = 0; ///< The number of the party in the invitation.
    };
    struct SearchClubs {
        std::string name;
    };
    struct Shutdown {};

    using Value =
        std::variant<Connect, InstallCredential, Disconnect, SignOut, Join, ScrJoin, ScrSetStatus, Wc3Join, Leave,
                     SendChat, Whisper, AnswerClubInvitation, AnswerPartyInvitation, SearchClubs, Shutdown>;

    Value value;

    template <std::convertible_to<Value> Kind>
    SessionCommand(Kind kind) : value(std::move(kind))
    {}

    template <class Kind>
    bool is() const
    {
        return std::holds_alternative<Kind>(value);
    }

    template <class Kind>
    Kind const* get_if() const
    {
        return std::get_if<Kind>(&value);
    }
};

} // namespace session
