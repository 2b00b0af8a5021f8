/*
 * Runs the channel against a scripted edge: a test lines up the frames that the edge will send,
 * makes calls, and compares replies, queued requests and the payloads that the edge heard. Both
 * dialects share one edge, so a test of both must use up the script of the first before the second
 * starts.
 */
#include "core/classic/testing/games.h"
#include "core/classic/testing/scripted_edge.h"

#include <gtest/gtest.h>

namespace classic {
namespace {

constexpr Method ask{1, 2};
constexpr Method news{1, 3};

// The edge is declared first because both channels are created from it.
struct OnTheClassicChannel : testing::Test {
    ScriptedEdge edge;
    ClassicChannel aurora = edge.channel_for(aurora_game);
    ClassicChannel bgs = edge.channel_for(bgs_game);
};

TEST_F(OnTheClassicChannel, EncodesARequest)
{
    must(bgs.send_request(method::join_channel, hex("0A 01 41")));
    // 00 1A announces 26 header bytes, and 28 03 the three bytes of the body.
    EXPECT_EQ(edge.heard_payloads().at(0),
              hex("00 1A 08 DA 9F B3 92 09 10 A1 F9 F5 B0 06 18 01 20 F1 C9 88 B4 09 28 03 30 00 48 00 0A 01 41"));
}

TEST_F(OnTheClassicChannel, ACallAcknowledgesAndQueuesRequestsOfTheServer)
{
    edge.send({.method = news, .token = 8}, hex("01"));
    // Neither this reply nor the next one counts: token 1 was sent with `ask`, not `news`, and
    // token 2 is not awaited.
    edge.reply(news, 1, hex("AA"));
    edge.reply(ask, 2, hex("BB"));
    edge.send({.method = news, .token = 9, .routing_id = 5, .status = 6, .is_response = false}, hex("02"));
    edge.reply(ask, 1, hex("CC"), 4);

    auto const reply = must(bgs.call(ask, hex("FF"), 30s, to_bytes("T")));
    EXPECT_EQ(to_hex(reply.body), "cc");
    EXPECT_EQ(reply.header.status, 4U);
    ASSERT_EQ(bgs.pending_requests.size(), 2U);
    EXPECT_EQ(to_hex(bgs.pending_requests[0].body) + to_hex(bgs.pending_requests[1].body), "0102");
    // The first acknowledgement gets the default routing ID and the tag "T". The second repeats
    // routing ID 5 and status 6 of its request and has no tag.
    EXPECT_EQ(edge.heard_payloads(), (std::vector{hex("0015 0801 1002 1801 20F1C988B409 2801 3000 4800 620154 FF"),
                                                  hex("0013 0801 1003 1808 20F1C988B409 2800 4801 620154"),
                                                  hex("000E 0801 1003 1809 2005 2800 3006 4801")}));
}

TEST_F(OnTheClassicChannel, OtherFramesDoNotExtendATimeoutAndALateReplyIsDropped)
{
    // Two notifications take 32 seconds, which is past the limit of 30, so the call ends before it
    // reads its reply.
    edge.time_per_read = 16s;
    for (auto* const channel : {&aurora, &bgs}) {
        edge.notify(news);
        edge.notify(news);
        edge.reply(ask, 1);
        auto const overdue = channel->call(ask, {}, 30s);
        EXPECT_TRUE(overdue.error().is_timeout());
        EXPECT_EQ(overdue.error().detail(), channel == &bgs ? "New: classic response timed out"
                                                            : "timed out waiting for a Battle.net RPC response");
        // Reads the late reply, which is dropped because the call gave up its token.
        EXPECT_TRUE(channel->listen(edge.clock.now() + 1min, {}));
        EXPECT_FALSE(channel->take_reply(1));
        EXPECT_EQ(channel->pending_requests.size(), 2U);
        EXPECT_TRUE(channel->listen(edge.clock.now() + 1min, {}).error().is_timeout());
    }
}

TEST_F(OnTheClassicChannel, TheReplyToAnEarlierRequestIsKeptThroughACall)
{
    auto const token = must(aurora.send_request(news, {}));
    edge.reply(news, token, hex("AA"));
    // The call below will get the next token.
    edge.reply(ask, token + 1);
    // Sending reads nothing, so the reply has not been taken in yet.
    EXPECT_FALSE(aurora.take_reply(token));
    must(aurora.call(ask, {}, 30s));
    EXPECT_EQ(to_hex(aurora.take_reply(token).value().body), "aa");
    EXPECT_FALSE(aurora.take_reply(token));
}

TEST_F(OnTheClassicChannel, TokensRunOutInOneDialectAndWrapInTheOther)
{
    bgs.next_token = aurora.next_token = 4294967295;
    EXPECT_EQ(bgs.send_request(ask, {}).error().detail(), "New: classic request token exhausted");
    // The failed request must not have sent anything.
    EXPECT_TRUE(edge.heard.empty());
    EXPECT_EQ(must(aurora.send_request(ask, {})), 4294967295U);
    EXPECT_EQ(must(aurora.send_request(ask, {})), 0U);
}

} // namespace
} // namespace classic
