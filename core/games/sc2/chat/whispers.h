#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/echoes.h"
#include "core/games/sc2/chat/people.h"
#include "core/games/sc2/chat/undelivered.h"

#include <set>

namespace sc2::chat {

/// Whispers both ways. One is always sent to a presence id, which may be another's later, so it is looked up when the
/// whisper is written. A whisper to somebody whose presence isn't known waits here while they are looked up step by
/// step: account, character's name, character, presence. One from a character that might be a friend's waits until the
/// service has told whose it is, and so do that character's next ones.
class Whispers {
public:
    Whispers(Link& link, People const& people, Channels const& channels)
        : link_(link), people_(people), channels_(channels)
    {}

    CoreResult<> whisper(Undelivered::Whisper);

    void on_whisper(ChatWhisper const&);
    /// The service's copy of a whisper that this session has sent, or that comes from the same account's game.
    void on_echo(ChatWhisper const&);
    /// The service answers in order, so it means the oldest whisper that is still unanswered.
    void on_refusal(std::string const& reason);

    /// Takes the waiting whispers, said and heard, as far as the session's knowledge goes after this record.
    CoreResult<> complete(NativeRecord const&);

    /// Reports those that need not wait, or have waited long enough: as strangers', and for once.
    void report_due();
    /// When the next will have waited long enough.
    Instant next_due() const;
    void report_all_heard();

    std::vector<Undelivered::Whisper> undelivered(Instant last_record) const;

private:
    /// A whisper, and what is known of its addressee so far.
    struct PendingWhisper {
        Undelivered::Whisper whisper;
        Instant queued_at;
        /// Whoever was found under the name that the user typed.
        WhisperTarget person;
        std::optional<ToonHandle> toon;
    };

    struct SentWhisper {
        Undelivered::Whisper whisper;
        WhisperTarget person;
    };

    struct Heard {
        ChatWhisper whisper;
        bool outgoing = false;
        Instant at;
        /// What it seems to be a copy of.
        std::optional<SentWhisper> sent;
    };

    void report(Heard);

    CoreResult<> send(std::uint32_t presence_id, PendingWhisper const&);
    std::optional<WhisperTarget> person_named(std::string_view) const;
    std::optional<std::uint32_t> presence_id_of(PendingWhisper const&) const;
    std::optional<ToonFullName> character_of(PendingWhisper const&) const;

    void on_name_resolved(ToonNameResolved const&);
    void give_up_on(ToonFullName const&, std::string const& error);
    CoreResult<> deliver_or_expire();

    CoreResult<> ask_about(PendingWhisper const&);
    CoreResult<> ask_for_toons(std::uint32_t account);
    CoreResult<> ask_for_handle(ToonFullName const&);
    CoreResult<> ask_for_presence(ToonHandle const&);

    Link& link_;
    People const& people_;
    Channels const& channels_;
    std::vector<PendingWhisper> pending_;
    Echoes<SentWhisper> sent_;
    std::vector<Heard> heard_;
    /// Characters of whom the service didn't tell in time whose they are.
    std::set<ToonFullName> untold_;
    std::set<std::uint32_t> friend_toons_sent_;
    std::set<ToonFullName> name_resolutions_sent_;
    std::set<ToonHandle> presence_sent_;
};

} // namespace sc2::chat
