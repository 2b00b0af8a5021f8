#pragma once
#include "core/games/wc3/chat_state.h"
#include "core/session/client_line.h"
#include "core/session/recorder.h"
#include "core/session/roster_pause.h"

namespace session {

/// Tells the client, and before it the recorder, what is new in a Warcraft III session. With nothing new, each costs
/// a comparison or two.
class Wc3Emitters {
public:
    Wc3Emitters(ClientLine& client, LiveFeedRecorder& recorder) : client_(client), recorder_(recorder) {}

    void emit_wc3_chat_activity(wc3::Activities);
    /// Only once their pause is over.
    void emit_wc3_channel_members(wc3::JoinedChannels const&, Instant now);
    void emit_wc3_friends_snapshot(wc3::Friends const&);
    void emit_wc3_clan_snapshot(wc3::Clan const&);

    RosterPause roster_pause;

private:
    ClientLine& client_;
    LiveFeedRecorder& recorder_;

    // The revisions that the client has. It gets both at first even if the service has told nothing.
    std::optional<std::uint64_t> friends_sent_;
    std::optional<std::uint64_t> clan_sent_;
};

} // namespace session
