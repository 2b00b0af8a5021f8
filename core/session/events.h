#pragma once
#include "core/games/sc2/chat/events.h"
#include "core/games/scr/records.h"
#include "core/games/wc3/records.h"
#include "core/session/audience.h"
#include "core/session/connection_stage.h"
#include "core/session/epoch.h"
#include "core/session/web_sign_in.h"

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace session {

/// The account that a session has signed in to.
struct AccountSummary {
    std::optional<std::uint64_t> account_id;
    std::optional<std::string> battle_tag;
    /// The program codes of the account's games. Absent if the sign-in could not determine them.
    std::optional<std::vector<std::string>> owned_programs;
    std::optional<std::uint32_t> region;

    bool operator==(AccountSummary const&) const = default;
};

/// What a network thread reports to the client.
struct ClientEvent {
    struct Stage {
        ConnectionStage stage = ConnectionStage::Offline;
    };
    struct WebSignIn {
        WebSignInRequest request;
    };
    struct Sc2Chat {
        sc2::Sc2ChatEvent event;
    };
    struct ScrChannel {
        scr::ScrChannelSnapshot channel;
    };
    struct ScrChat {
        scr::ScrChatMessage message;
    };
    struct ScrFriends {
        std::vector<scr::ScrFriend> friends;
    };
    struct ScrWhisperEcho {
        std::string target;
        std::string text;
        ConversationId conversation = 0;
    };
    struct Wc3ChannelMembers {
        wc3::Wc3ChannelRoster roster;
    };
    struct Wc3Chat {
        wc3::Wc3Activity activity;
    };
    struct Wc3Friends {
        std::vector<wc3::Wc3Friend> friends;
    };
    struct Wc3Clan {
        wc3::Wc3ClanSnapshot clan;
    };
    struct Wc3PublicChannels {
        std::vector<std::string> names;
    };
    /// For the client to pass on to the other game's network thread.
    struct CredentialMinted {
        SecretBytes credential;
        ProductKind product = ProductKind::StarCraft2;
    };
    struct AccountGames {
        AccountSummary account;
    };
    struct StatusLine {
        std::string text;
    };
    /// Returns an undelivered line or command to the user, after the `StatusLine` with the reason, or after the end of
    /// the session in which the line was lost. Has the epoch of the session for which the line was written.
    struct LineRefused {
        std::string text;
        Audience audience; ///< The audience of the command.
    };

    /// Like `LineRefused`, for a `Whisper`.
    struct WhisperRefused {
        std::string peer;
        std::string text;
        std::optional<WhisperTarget> target;
        ConversationId conversation = 0;
    };

    struct Failed {
        std::string text;
    };

    using Value = std::variant<Stage, WebSignIn, Sc2Chat, ScrChannel, ScrChat, ScrFriends, ScrWhisperEcho,
                               Wc3ChannelMembers, Wc3Chat, Wc3Friends, Wc3Clan, Wc3PublicChannels, CredentialMinted,
                               AccountGames, StatusLine, LineRefused, WhisperRefused, Failed>;

    Value value;
    Epoch epoch;

    template <std::convertible_to<Value> Kind>
    ClientEvent(Kind kind, Epoch epoch = 0) : value(std::move(kind)), epoch(epoch)
    {}

    template <class Kind>
    Kind* get_if()
    {
        return std::get_if<Kind>(&value);
    }

    template <class Kind>
    Kind const* get_if() const
    {
        return std::get_if<Kind>(&value);
    }
};

} // namespace session
