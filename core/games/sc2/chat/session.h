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

/// A signed-in StarCraft II chat session. It turns the user's commands into requests, and the service's records into
/// events. Only one thread may use it.
///
/// If a request fails with a `Native` error, nothing was sent and the session goes on.
class Sc2ChatSession {
public:
    explicit Sc2ChatSession(std::unique_ptr<SessionState>);
    Sc2ChatSession(Sc2ChatSession&&) noexcept;
    ~Sc2ChatSession();

    /// Returns the next event, after reading one record at most. An error that `is_timeout()` means that nothing
    /// arrived; any other error ends the session.
    CoreResult<Sc2ChatEvent> pump_inbound();

    /// When the next event is due even if no record arrives.
    Instant next_due() const;

    /// The service's answer comes as an event. A request that can't be encoded also reports `JoinFailed`.
    CoreResult<> join(ConversationKey);
    /// The audience is kept with the line for as long as the line may be `undelivered`.
    CoreResult<> send_chat(std::uint8_t channel_slot, std::string_view text, session::Audience = {});
    CoreResult<> leave(std::uint8_t channel_slot);

    /// Sends the whisper at once if the addressee's presence is known, otherwise as soon as it has been looked up.
    CoreResult<> whisper(Undelivered::Whisper);

    /// `party` is the number from the `PartyInvitation`.
    CoreResult<> answer_invitation(std::uint8_t channel_index, std::uint64_t party, bool accept);
    CoreResult<> answer_club_invitation(std::uint32_t club_id, bool accept);
    CoreResult<> search_clubs(std::string_view name);

    /// The service expects `send_time_data` and `send_lobby_probe` once a minute each.
    CoreResult<> send_time_data();
    CoreResult<> send_lobby_probe();

    /// Identifies the conversation that currently has the slot. Empty if there is none.
    std::string audience_key(std::uint8_t channel_slot) const;

    /// The rosters of all channels by ascending slot, then the party's.
    std::vector<ChannelRoster> member_snapshot() const;

    /// For setting the timeout of `pump_inbound`, and for waking it.
    NativeClient& connection();

    /// Lines that the service refused, or that came too late because the user was removed from the channel. Empty until
    /// all events have been taken.
    std::vector<Undelivered::Line> take_refused_lines();

    /// The remaining events. Call this when the connection has ended or is about to.
    std::deque<Sc2ChatEvent> take_events();
    Undelivered undelivered() const;

    /// Closes the connection in both directions and drops everything that is still pending.
    void shutdown() &&;

private:
    std::unique_ptr<SessionState> state_;
};

/// A new session and the events of its sign-in, in order.
struct ChatSignIn {
    Sc2ChatSession session;
    std::vector<Sc2ChatEvent> events;
};

/// Loads the catalogs, selects the account's character and joins `first`, or General if `first` is refused. Returns
/// when the channel's roster is complete, or when General has refused too.
CoreResult<ChatSignIn> join_public_channel(NativeClient, ConversationKey first, Surroundings const&);

} // namespace sc2::chat

namespace sc2 {
using chat::Sc2ChatSession;
}
