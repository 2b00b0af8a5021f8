#pragma once

#include "app/uplink/live_feed.h"
#include "product/product.h"

namespace app {

/// Starts and ends one recorder's feed session, stamps its events, and counts those for which the channel has no room.
/// Never blocks.
class FeedStream {
public:
    FeedStream(FeedOutlet, ProductKind);
    FeedStream(FeedStream const&) = delete;
    ~FeedStream() { end(); }

    LiveFeedShared& shared() const { return *outlet_.shared; }
    bool is_on() const { return shared().enabled(); }
    /// Whether the session ended while the link was off, and the link is on again.
    bool awaits_restart() const { return state_ == State::Ended && is_on(); }

    /// Starts the session unless it runs. Returns false while the link is off or the channel is full.
    bool ensure_started();
    /// Drops the event if the session can't be started.
    void publish(LiveFeedEvent);
    /// Publishes a heartbeat if the session runs, or ends the session if the link is off.
    void heartbeat();
    void end();

private:
    enum class State { Idle, Streaming, Ended };

    void emit_live_event(LiveFeedEvent);
    bool offer(LiveFeedEvent);

    FeedOutlet outlet_;
    SessionHeader header_;
    State state_ = State::Idle;
    std::uint64_t next_seq_ = 1;
    std::uint64_t pending_dropped_ = 0;
};

} // namespace app
