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
    /// The account that the client regards as signed in. A sign-in that arrives at another one fails.
    std::optional<std::uint64_t> authoritative_account_id;
    /// The StarCraft II conversations to join.
    std::vector<sc2::ConversationKey> rejoin;
    /// What each account had open when it was last here, while nobody knows who will sign in.
    std::map<std::uint64_t, std::vector<sc2::ConversationKey>> open_before;
    /// Names the authoritative account in that failure's text.
    std::optional<std::string> authoritative_battle_tag;
    /// Go to the web sign-in without offering the cached credential.
    bool fresh_sign_in = false;

    /// What this account joins. Private channels and groups are only for whoever had them open, and a list from before
    /// that was noted is the first one's.
    std::vector<sc2::ConversationKey> rejoin_as(std::uint64_t account_id) const;
};

/// What the client asks of a network thread: `commands.send(SessionCommand::Leave{slot})`.
/// A command that has no meaning for the game, or needs a session when none runs, is dropped. But whatever the user has
/// said is either delivered or comes back as a refusal; only a sign-out takes it along.
///
/// A slot may be another channel's by the time a command is taken up. So whatever carries the user's words or decision
/// also names those whom the user saw, and is carried out for them or not at all.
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
        Audience audience; ///< Without a key if the line itself names its readers.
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
        /// The name that the user addressed.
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
        std::uint64_t party = 0; ///< The number of the party that the card was about.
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
