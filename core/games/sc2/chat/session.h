#pragma once

#include "core/error.h"
#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/chat/surroundings.h"
#include "core/games/sc2/chat/undelivered.h"

#include <deque>
#include <memory>
#include <string_view>

namespace sc2 {
class NativeClient;
}

namespace sc2::chat {

struct SessionState;

/// One signed-in StarCraft II chat: turns the user's wishes into requests and the service's records into events.
/// It belongs to one thread.
///
/// A request that fails with a `Native` error was refused before anything was written, and the session goes on.
class Sc2ChatSession {
public:
    explicit Sc2ChatSession(std::unique_ptr<SessionState>);
    Sc2ChatSession(Sc2ChatSession&&) noexcept;
    ~Sc2ChatSession();

    /// The next event, after reading one record at most. An error that `is_timeout()` means that nothing arrived;
    /// any other ends the session.
    CoreResult<Sc2ChatEvent> pump_inbound();

    /// When there will be an event though nothing has arrived.
    Instant next_due() const;

    /// The answer comes as an event. A join that can't be asked for fails, and is reported as `JoinFailed` too.
    CoreResult<> join(ConversationKey);
    /// The audience is kept with the line while that may be `undelivered`.
    CoreResult<> send_chat(std::uint8_t channel_slot, std::string_view text, session::Audience = {});
    CoreResult<> leave(std::uint8_t channel_slot);

    /// Sends at once if the addressee's presence is known, and else as soon as it has been looked up.
    CoreResult<> whisper(Undelivered::Whisper);

    /// The party's number is the invitation's.
    CoreResult<> answer_invitation(std::uint8_t channel_index, std::uint64_t party, bool accept);
    CoreResult<> answer_club_invitation(std::uint32_t club_id, bool accept);
    CoreResult<> search_clubs(std::string_view name);

    /// The service expects each of these two once a minute.
    CoreResult<> send_time_data();
    CoreResult<> send_lobby_probe();

    /// Who reads what is said in the slot now. Empty if nobody does.
    std::string audience_key(std::uint8_t channel_slot) const;

    /// The roster of every channel by ascending slot, and the party's last.
    std::vector<ChannelRoster> member_snapshot() const;

    /// For choosing how long `pump_inbound` waits, and for waking it.
    NativeClient& connection();

    /// What the service has turned down, or heard after it had put the user out. The events that tell why come first.
    std::vector<Undelivered::Line> take_refused_lines();

    /// For when the connection has ended, or is about to: what it told before, and what the user's words came to.
    std::deque<Sc2ChatEvent> take_events();
    Undelivered undelivered() const;

    /// Ends the connection in both directions and drops all that was still waiting.
    void shutdown() &&;

private:
    std::unique_ptr<SessionState> state_;
};

/// A fresh session and what happened while it was opened, in order.
struct ChatSignIn {
    Sc2ChatSession session;
    std::vector<Sc2ChatEvent> events;
};

/// Loads the catalogs, selects the account's character and joins `first`, or General where that is refused.
/// Returns when that channel's roster is complete.
CoreResult<ChatSignIn> join_public_channel(NativeClient, ConversationKey first, Surroundings const&);

} // namespace sc2::chat

namespace sc2 {
using chat::Sc2ChatSession;
}
