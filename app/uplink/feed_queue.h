#pragma once

#include "app/uplink/events.h"
#include "system/clock.h"

#include <deque>

namespace app {

using Batch = std::vector<StampedLiveFeedEvent>;

/// One session's events that wait for delivery, oldest first.
class FeedQueue {
public:
    static constexpr std::size_t queue_limit = 4096;
    static constexpr std::size_t batch_limit = 64;
    static constexpr Duration batch_delay = 500ms;

    bool empty() const { return events_.empty(); }

    /// In a full queue the oldest events make room, and one "dropped" stands in their place.
    void push_feed_event(StampedLiveFeedEvent, Instant now);

    /// When the next batch should leave. Never while there is none, or it would be half a sync run.
    std::optional<Instant> due_at() const;
    /// The next batch, due or not; empty if there is none.
    Batch take_batch(Instant now);
    void requeue_front(Batch);

private:
    std::size_t batch_len() const;
    void drop_oldest();

    std::deque<StampedLiveFeedEvent> events_;
    Instant waiting_since_;
};

} // namespace app
