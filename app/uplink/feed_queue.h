#pragma once

#include "app/uplink/events.h"
#include "system/clock.h"

#include <deque>

namespace app {

using Batch = std::vector<StampedLiveFeedEvent>;

/// The undelivered events of one feed session, oldest first.
class FeedQueue {
public:
    static constexpr std::size_t queue_limit = 4096;
    static constexpr std::size_t batch_limit = 64;
    /// Limits how many users the queued events may list altogether. Each user takes about 200 bytes.
    static constexpr std::size_t queue_user_limit = 1 << 15;
    /// A batch that lists this many users is full.
    static constexpr std::size_t batch_user_limit = 2048;
    static constexpr Duration batch_delay = 500ms;

    bool empty() const { return events_.empty(); }

    /// In a full queue, a `Dropped` event replaces the oldest events. If only the lists of users are too long, the
    /// oldest events with such a list are replaced, and the messages between them stay.
    void push_feed_event(StampedLiveFeedEvent, Instant now);

    /// When to send the next batch. None if the queue is empty or waits for the end of a sync run.
    std::optional<Instant> due_at() const;
    /// The next batch, due or not; empty if there is none.
    Batch take_batch(Instant now);
    void requeue_front(Batch);

private:
    /// What fits into the next batch by the limits above. `batch_len` may take less, to keep a sync run whole.
    struct Load {
        std::size_t events = 0;
        std::size_t users = 0;

        bool is_full() const { return events >= batch_limit || users >= batch_user_limit; }
    };

    Load next_load() const;
    std::size_t batch_len() const;
    void drop_oldest();
    void drop_oldest_list();

    std::deque<StampedLiveFeedEvent> events_;
    std::size_t users_ = 0; ///< The number of users that the queued events list.
    Instant waiting_since_;
};

} // namespace app
