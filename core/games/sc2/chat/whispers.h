#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/echoes.h"
#include "core/games/sc2/chat/people.h"
#include "core/games/sc2/chat/undelivered.h"

#include <set>

namespace sc2::chat {

/// Sends and receives whispers. A whisper is sent to a presence id. The id may later belong to another person, so it is
/// looked up for each whisper. If the id is unknown, the whisper waits while the service is asked for the addressee's
/// character and presence. A received whisper waits while its sender might be a friend whose character isn't known yet.
class Whispers {
public:
    Whispers(Link& link, People const& people, Channels const& channels)
        : link_(link), people_(people), channels_(channels)
    {}

    CoreResult<> whisper(Undelivered::Whisper);

    void on_whisper(ChatWhisper const&);
    /// Handles the service's copy of a whisper that the user sent, from this session or from the game.
    void on_echo(ChatWhisper const&);
    /// The service answers in order, so a refusal means the oldest unanswered whisper.
    void on_refusal(std::string const& reason);

    /// Sends or reports the whispers that no longer need to wait, and requests the missing data for the others.
    CoreResult<> complete(NativeRecord const&);

    /// Reports received whispers once the sender is identified, or after the longest wait.
    void report_due();
    /// When the oldest received whisper will have waited long enough.
    Instant next_due() const;
    void report_all_heard();

    std::vector<Undelivered::Whisper> undelivered(Instant last_record) const;

private:
    /// A whisper, and what is known of its addressee so far.
    struct PendingWhisper {
        Undelivered::Whisper whisper;
        Instant queued_at;
        /// The whisper's target, replaced by the actual person once that person is known.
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
        /// The sent whisper of which this one seems to be the copy.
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
    /// Characters that weren't identified in time. Their later whispers are reported without waiting.
    std::set<ToonFullName> untold_;
    std::set<std::uint32_t> friend_toons_sent_;
    std::set<ToonFullName> name_resolutions_sent_;
    std::set<ToonHandle> presence_sent_;
};

} // namespace sc2::chat
