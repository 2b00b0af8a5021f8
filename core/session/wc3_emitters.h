#pragma once
#include "core/games/wc3/chat_state.h"
#include "core/session/client_line.h"
#include "core/session/recorder.h"
#include "core/session/roster_pause.h"

namespace session {

/// Reports changes of a Warcraft III session to the recorder, and then to the client. Without changes, each call costs
/// only a comparison or two.
class Wc3Emitters {
public:
    Wc3Emitters(ClientLine& client, LiveFeedRecorder& recorder) : client_(client), recorder_(recorder) {}

    void emit_wc3_chat_activity(wc3::Activities);
    /// Does nothing before the end of `roster_pause`.
    void emit_wc3_channel_members(wc3::JoinedChannels const&, Instant now);
    void emit_wc3_friends_snapshot(wc3::Friends const&);
    void emit_wc3_clan_snapshot(wc3::Clan const&);

    RosterPause roster_pause;

private:
    ClientLine& client_;
    LiveFeedRecorder& recorder_;

    // The revisions reported last. Absent at first, so that the client gets a first report even if nothing has changed.
    std::optional<std::uint64_t> friends_sent_;
    std::optional<std::uint64_t> clan_sent_;
};

} // namespace session
