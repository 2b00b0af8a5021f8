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
    /// Of all the users that the events list, which take some 200 bytes each.
    static constexpr std::size_t queue_user_limit = 1 << 15;
    /// A batch that lists so many is full.
    static constexpr std::size_t batch_user_limit = 2048;
    static constexpr Duration batch_delay = 500ms;

    bool empty() const { return events_.empty(); }

    /// In a full queue the oldest events make room, and one "dropped" stands in their place. Where only the lists of
    /// users are too long, the oldest of these go, and the lines between them stay.
    void push_feed_event(StampedLiveFeedEvent, Instant now);

    /// When the next batch should leave. Never while there is none, or it would be half a sync run.
    std::optional<Instant> due_at() const;
    /// The next batch, due or not; empty if there is none.
    Batch take_batch(Instant now);
    void requeue_front(Batch);

private:
    /// What the next batch has room for, wherever the sync runs begin and end.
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
    std::size_t users_ = 0; ///< That all of them list.
    Instant waiting_since_;
};

} // namespace app
