/*
 * Checks how the queue cuts batches, when they are due, and what it gives up when it is too full.
 * Most cases build a queue from a string of letters, ask for the due time and then take one batch.
 * The overflow tests push events directly, and look at the `Dropped` events that took the place of
 * others.
 */
#include "app/uplink/feed_queue.h"

#include <gtest/gtest.h>

namespace app {
namespace {

constexpr Instant start{24h};

feed::Roster roster_of(std::size_t users)
{
    return {.count = static_cast<std::uint32_t>(users), .users = std::vector<LiveFeedMember>(users)};
}

/// One event for each letter: "(" and ")" begin and end a sync run, "." ends the session, "R" is a roster that fills a
/// batch, and any other letter is a heartbeat.
FeedQueue queue_of(std::string_view letters)
{
    FeedQueue queue;
    std::uint64_t seq = 0;
    for (auto const letter : letters) {
        auto const event = letter == '('   ? LiveFeedEvent(feed::SyncStarted{})
                           : letter == ')' ? LiveFeedEvent(feed::SessionSynced{})
                           : letter == '.' ? LiveFeedEvent(feed::SessionEnded{})
                           : letter == 'R' ? LiveFeedEvent(roster_of(FeedQueue::batch_user_limit))
                                           : feed::Heartbeat{};
        // The first event is pushed exactly at `start`, and later ones don't change the waiting
        // time, so due times count from `start` however long the string is.
        queue.push_feed_event({seq + 1, 0, event}, start + seq * 1ms);
        ++seq;
    }
    return queue;
}

TEST(FeedQueue, DecidesWhenABatchIsDueAndHowLargeItIs)
{
    struct Case {
        char const* name;
        std::string events;
        std::optional<Instant> due;
        std::size_t taken;
    };
    // A run without its end holds back itself, but not what precedes it: "mmm(rr" gives 3 events.
    // With "(" and 62 letters, the 63 events don't fill a batch, so the end may still come and
    // nothing is due. With 70 letters, 64 events fill a batch without an end, so they are sent
    // anyway. `SessionSynced` makes a batch due at once, but `SessionEnded` only lets the run go
    // after the usual delay. In "(rRR)", the first long roster fills the batch at 3 events.
    Case const cases[] = {
        {"empty", "", {}, 0},
        {"a few events wait for more", std::string(63, 'm'), start + 500ms, 63},
        {"a full batch", std::string(100, 'm'), start, 64},
        {"a complete sync run", "mm(rr)m", start, 7},
        {"events before an incomplete run", "mmm(rr", start + 500ms, 3},
        {"events before a run that ends beyond the batch", std::string(62, 'm') + "(r)", start, 62},
        {"an incomplete run waits", "(" + std::string(62, 'm'), {}, 0},
        {"a run whose end was lost", "(" + std::string(70, 'm'), start, 64},
        {"an incomplete run in a session that has ended", "(rmm.", start + 500ms, 5},
        {"a long roster fills the batch", "mRmR", start, 2},
        {"a run that lists too many users", "(rRR)", start, 3},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto queue = queue_of(c.events);
        EXPECT_EQ(queue.due_at(), c.due);
        // This must follow the question for the due time, since taking a batch restarts the delay.
        EXPECT_EQ(queue.take_batch(start).size(), c.taken);
    }
}

TEST(FeedQueue, RemainingEventsWaitForTheFullDelayAgain)
{
    auto queue = queue_of(std::string(100, 'm'));
    queue.take_batch(start + 1h);
    // The 36 events that remain don't fill a batch, so they wait 500 ms from the time of the last
    // batch, not from their own arrival.
    EXPECT_EQ(queue.due_at(), start + 1h + 500ms);
}

TEST(FeedQueue, OverflowAddsToTheCountOfAnEarlierLoss)
{
    auto queue = queue_of("m");
    queue.push_feed_event({12, 0, feed::Dropped{10}}, start);
    // The last two pushes overflow the queue. The first turns event 1 into `Dropped{1}`. The
    // second merges that into the notice at 12: 1 lost before, the 10 it already reported, and the
    // notice itself make 12.
    for (std::uint64_t seq = 13; seq < 13 + FeedQueue::queue_limit; ++seq)
        queue.push_feed_event({seq, 0, feed::Heartbeat{}}, start);
    auto const batch = queue.take_batch(start);
    EXPECT_EQ(std::get<feed::Dropped>(batch[0].event).count, 12U);
    EXPECT_EQ(batch[0].seq, 12U);
    EXPECT_EQ(batch[1].seq, 13U);
}

TEST(FeedQueue, TooManyUsersDropOldRostersButNoMessages)
{
    constexpr std::uint32_t users = 4000, rosters = 600;
    FeedQueue queue;
    std::uint64_t seq = 0;
    // Eight rosters list 32,000 users, and a ninth would exceed the limit of 32,768, so each
    // further one replaces the oldest. The 1200 events stay below `queue_limit`, so no message has
    // to go.
    for (std::uint32_t number = 0; number < rosters; ++number) {
        queue.push_feed_event({++seq, 0, feed::Message{.body = "line"}}, start);
        queue.push_feed_event({++seq, 0, roster_of(users)}, start);
        // Taking and returning a batch must leave the count of users as it was, or the limit would
        // drift.
        if (number % 100 == 0)
            queue.requeue_front(queue.take_batch(start));
    }

    std::size_t lines = 0, listed = 0, dropped = 0;
    bool ends_with_a_roster = false;
    for (auto batch = queue.take_batch(start); !batch.empty(); batch = queue.take_batch(start)) {
        for (auto const& stamped : batch) {
            lines += stamped.is<feed::Message>();
            listed += listed_users(stamped.event);
            dropped += stamped.is<feed::Dropped>();
        }
        ends_with_a_roster = batch.back().is<feed::Roster>();
    }
    EXPECT_EQ(lines, rosters);
    EXPECT_LE(listed, FeedQueue::queue_user_limit);
    // A roster either survives or becomes exactly one `Dropped` event in its place.
    EXPECT_EQ(dropped + listed / users, rosters);
    EXPECT_TRUE(ends_with_a_roster);
}

} // namespace
} // namespace app
