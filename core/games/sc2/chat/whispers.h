#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/echoes.h"
#include "core/games/sc2/chat/people.h"
#include "core/games/sc2/chat/undelivered.h"

#include <map>
#include <set>

namespace sc2::chat {

/// Whispers both ways. One is always sent to a presence id, so a whisper to anything else waits here while its
/// addressee is looked up step by step: name, friend, account, character's name, character, presence. A name that is
/// no friend's means the character with whom whispers were last exchanged under it, or else the one channel member
/// who bears it.
class Whispers {
public:
    Whispers(Link& link, People const& people, Channels const& channels)
        : link_(link), people_(people), channels_(channels)
    {}

    CoreResult<> whisper(WhisperTarget const&, std::string_view peer, std::string_view text);

    void on_whisper(ChatWhisper const&);
    void on_echo(ChatWhisper const&);

    /// Takes the waiting whispers as far as the session's knowledge goes after this record.
    CoreResult<> complete(NativeRecord const&);

    std::vector<Undelivered::Whisper> undelivered(Instant last_record) const;

private:
    /// A whisper, and what is known of its addressee so far.
    struct PendingWhisper {
        std::string peer;
        std::string body;
        Instant queued_at;
        std::optional<std::string> name;
        std::optional<std::uint32_t> account;
        std::optional<ProfileAddress> profile;
        std::optional<ToonFullName> toon_name;
        std::optional<ToonHandle> toon;
    };

    /// The peer without discriminator and in lower case, since the service's copy spells it its own way.
    struct SentWhisper {
        std::string peer;
        std::string body;
        std::string addressed; ///< As the user wrote it.

        static SentWhisper to(std::string_view peer, std::string_view body);
        bool operator==(SentWhisper const& other) const { return peer == other.peer && body == other.body; }
    };

    void report(ChatWhisper const&, bool outgoing);
    std::string name_for(ToonFullName const&) const;

    CoreResult<> park(PendingWhisper);
    CoreResult<> send(std::uint32_t presence_id, PendingWhisper const&);
    void consult_friends(PendingWhisper&) const;
    void consult_correspondents(PendingWhisper&) const;
    std::optional<std::uint32_t> presence_id_of(PendingWhisper const&) const;

    void on_name_resolved(ToonNameResolved const&);
    void give_up_on(ToonFullName const&, std::string const& error);
    CoreResult<> deliver_or_expire();

    CoreResult<> ask_for_what_is_missing();
    CoreResult<> ask_for_toons(std::uint32_t account);
    CoreResult<> ask_for_handle(ToonFullName const&);
    CoreResult<> ask_for_presence(ToonHandle const&);

    Link& link_;
    People const& people_;
    Channels const& channels_;
    std::vector<PendingWhisper> pending_;
    Echoes<SentWhisper> sent_;
    /// By the name without discriminator, in lower case.
    std::map<std::string, ToonFullName> correspondents_;
    /// The service's copy of a whisper tells which character was behind the name that the user addressed.
    std::map<ToonFullName, std::string> addressed_as_;
    std::set<std::uint32_t> friend_toons_sent_;
    std::set<ToonFullName> name_resolutions_sent_;
    std::set<ToonHandle> presence_sent_;
};

} // namespace sc2::chat
