/*
 * Runs streams against a `FeedTap`, whose channel can be made small enough to overflow, and
 * compares what arrives with what was published. Reading from the tap empties the channel, so the
 * order of publishing and reading decides which events are lost.
 */
#include "app/uplink/feed_stream.h"

#include "app/uplink/testing/feed_tap.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using Texts = FeedTap::Texts;

TEST(FeedStream, StampsEventsAndCountsThoseLostToAFullChannel)
{
    FeedTap tap(2);
    FeedStream stream(tap.outlet(), ProductKind::Warcraft3);
    stream.publish(feed::Heartbeat{}); // Lost: the header and `SessionStarted` fill the channel.
    stream.publish(feed::Heartbeat{}); // Lost together with the `Dropped` event for the first.

    auto const header = std::get<SessionHeader>(*tap.channel.receiver.try_receive());
    EXPECT_THAT(header.id, testing::MatchesRegex("[0-9a-f]{32}"));
    EXPECT_EQ(header.started_at, 1'700'000'000'000U);
    EXPECT_EQ(tap.kinds(), "session_started");

    tap.clock.advance(1500us);
    stream.publish(feed::SyncStarted{});
    auto const notice = std::get<SessionEvent>(*tap.channel.receiver.try_receive());
    EXPECT_EQ(notice.session_id, header.id);
    // `SessionStarted` was 1, the first heartbeat 2, the failed notice 3 and the second heartbeat
    // 4. The last three were lost, which gives the count below.
    EXPECT_EQ(notice.stamped.seq, 5U);
    // Time is cut to whole milliseconds, so 1.5 ms later counts as 1.
    EXPECT_EQ(notice.stamped.ts, 1'700'000'000'001U);
    EXPECT_EQ(std::get<feed::Dropped>(notice.stamped.event).count, 3U);
    stream.publish(feed::SessionSynced{});
    EXPECT_EQ(tap.kinds(), "sync_started session_synced");
}

TEST(FeedStream, DropsLongRostersButNoMessagesWhileTheUplinkIsStuck)
{
    FeedTap tap;
    FeedStream stream(tap.outlet(), ProductKind::Warcraft3);
    for (int change = 0; change < 100; ++change)
        stream.publish(feed::Roster{.users = std::vector<LiveFeedMember>(4000)});
    stream.publish(feed::Message{});
    // The limit is checked before a roster is added: after four, 16,000 users are under way and a
    // fifth may go, but 20,000 stop the sixth. The other 95 share one `Dropped` event, sent just
    // before the message.
    EXPECT_THAT(tap.kinds(), testing::MatchesRegex("header session_started( roster){5} dropped message"));
}

TEST(FeedStream, SendsTheHeaderAgainIfTheChannelWasFull)
{
    FeedTap tap(3);
    FeedStream first(tap.outlet(), ProductKind::StarCraft2), second(tap.outlet(), ProductKind::Remastered);
    first.publish(feed::Heartbeat{});
    // The first stream's three envelopes fill the channel, so the second can't send its header.
    // Its event is lost before the session starts, and therefore no `dropped` shows up later.
    second.publish(feed::SyncStarted{});
    EXPECT_EQ(tap.events(), (Texts{"header,sc2", "session_started", "heartbeat"}));
    second.publish(feed::Heartbeat{});
    EXPECT_EQ(tap.events(), (Texts{"header,scr", "session_started", "heartbeat"}));
}

TEST(FeedStream, EndsOnlyAStartedSessionAndOnlyOnce)
{
    FeedTap tap;
    FeedStream(tap.outlet(), ProductKind::StarCraft2).heartbeat();
    EXPECT_EQ(tap.kinds(), "");
    // The temporary stream is destroyed at the end of this statement, which ends its session
    // before the check.
    FeedStream(tap.outlet(), ProductKind::StarCraft2).ensure_started();
    EXPECT_EQ(tap.kinds(), "header session_started session_ended");
    {
        FeedStream stream(tap.outlet(), ProductKind::StarCraft2);
        stream.ensure_started();
        // The destructor calls `end` again, but must not send a second `session_ended`.
        stream.end();
    }
    EXPECT_EQ(tap.kinds(), "header session_started session_ended");
}

} // namespace
} // namespace app
