#pragma once

#include "app/uplink/live_feed.h"
#include "product/product.h"

namespace app {

/// One recorder's feed session: starts and ends it, stamps its events and counts those that find no room.
/// Nothing here ever waits.
class FeedStream {
public:
    FeedStream(FeedOutlet, ProductKind);
    FeedStream(FeedStream const&) = delete;
    ~FeedStream() { end(); }

    LiveFeedShared& shared() const { return *outlet_.shared; }
    bool is_on() const { return shared().enabled(); }
    /// The link is on again after the session had ended for its being off.
    bool awaits_restart() const { return state_ == State::Ended && is_on(); }

    /// Starts the session unless it runs. Fails while the link is off or the header finds no room.
    bool ensure_started();
    /// Drops the event if the session can't be started.
    void publish(LiveFeedEvent);
    /// Says that a running session is alive or, once the link is off, ends it.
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
