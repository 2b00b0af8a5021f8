#include "core/games/wc3/session.h"

#include "core/classic/testing/scripted_edge.h"
#include "core/games/wc3/game.h"
#include "core/games/wc3/testing/event_text.h"
#include "core/games/wc3/testing/messages.h"

#include <gtest/gtest.h>

#include <numeric>

namespace wc3 {
namespace {

using namespace samples;
using classic::ClassicFrame;
using classic::ClassicHeader;

/// A session whose service sends the replies queued by a test.
struct Wc3Session : testing::Test {
    struct Start {
        Message toons = Message().bytes(1, Message().number(1, 1).text(2, "Mira").number(3, 1));
        Message version;
        Message channels = Message().text(1, "A").text(1, "Zoë").text(1, "\xff");
    };

    void reply(classic::Method called, ByteView body = {}) { peer.reply(called, ++token, body); }

    CoreResult<Wc3ClassicSession> start(Start const& replies)
    {
        // The OnlineStats 08 01, encrypted by `openssl enc` for the session key 0, 1, … 63.
        reply(method::auth_session, Message().bytes(3, hex("1f68440df91a26ef083fa7b266cf12f3")));
        reply(method::get_toons, replies.toons);
        reply(method::set_game_version, replies.version);
        reply(method::list_public_channels, replies.channels);
        Bytes key(64);
        std::iota(key.begin(), key.end(), 0);
        return Wc3ClassicSession::start(peer.channel_for(game), {.session_key = key}, peer.timeout, random);
    }

    Wc3ClassicSession start_in_a()
    {
        auto session = must(start({}));
        reply(method::join_channel, about("A"));
        peer.notify(method::channel_added, channel("A", {member("Mira", 1)}));
        must(session.enter_first_channel());
        EXPECT_EQ(text_of(session.take_pending_events()), "entered A with 1 at 0");
        return session;
    }

    CoreResult<> pump(Wc3ClassicSession& session) { return session.pump(peer.clock.now() + 1s, waker); }
    ClassicFrame last_heard() const { return peer.heard_frames().back(); }

    classic::ScriptedEdge peer;
    SeededRandom random;
    net::Waker waker;
    std::uint32_t token = 0;
};

TEST_F(Wc3Session, EncodesRequests)
{
    auto session = start_in_a();
    // The join is the fifth request, and only the acknowledgement of its roster follows.
    EXPECT_EQ(
        to_hex(peer.heard_payloads()[4]),
        to_hex(hex("00 1A 08 DA 9F B3 92 09 10 A1 F9 F5 B0 06 18 05 20 F1 C9 88 B4 09 28 03 30 00 48 00 0A 01 41")));

    reply(method::send_message, Message().text(1, "receipt"));
    must(session.send_chat(0, "  hi\n"));
    EXPECT_EQ(last_heard().header.method, (classic::Method{0x924CCFDA, 0x2FEED495}));
    EXPECT_EQ(to_hex(last_heard().body), "0a014112040a026869");

    reply(method::send_whisper);
    must(session.send_whisper(7, " hi "));
    EXPECT_EQ(to_hex(last_heard().body), "080712026869");

    reply(method::leave_channel);
    must(session.leave_channel(0));
    EXPECT_EQ(last_heard().header.method, (classic::Method{0x924CCFDA, 0x8112AF72}));
    EXPECT_EQ(text_of(session.take_pending_events()), "left A at 0");
}

TEST_F(Wc3Session, InvalidRequestsAreNotSent)
{
    auto session = start_in_a();
    EXPECT_EQ(session.public_channel_names(), (std::vector<std::string>{"A", "Zoë", "Public Channel 3"}));
    auto const sent = peer.heard.size();
    for (auto const& text : {std::string(" \n"), std::string(4097, 'x'), std::string("a\nb")}) {
        EXPECT_EQ(session.send_chat(0, text).error().detail(), "chat message is empty, too long, or contains controls");
        EXPECT_EQ(session.send_whisper(7, text).error().detail(),
                  "WC3: whisper message is empty, too long, or contains controls");
    }
    EXPECT_EQ(session.send_whisper(0, "hi").error().detail(), "WC3: whisper account id must be positive");
    EXPECT_EQ(session.send_chat(1, "hi").error().detail(), "WC3 chat channel is no longer joined");
    EXPECT_EQ(session.leave_channel(1).error().detail(), "WC3: WC3 chat channel is no longer joined");
    EXPECT_EQ(session.join_public_channel_named(" ZOË").error().to_string(),
              "Could not join ZOË: there is no such channel here.");
    EXPECT_FALSE(session.join_public_channel_named("Public Channel 3"));
    EXPECT_EQ(peer.heard.size(), sent);

    reply(method::join_channel, about("z"));
    must(session.join_public_channel_named(" zOë "));
    EXPECT_EQ(session.state().channels.in_slot(1)->roster.name, "Zoë");
}

TEST_F(Wc3Session, AMalformedNotificationIsSkipped)
{
    auto session = start_in_a();
    peer.notify(method::channel_message, line("A", "before"));
    peer.notify(method::whisper_received, Message().number(1, 7).text(2, "from nobody"));
    peer.notify(method::cookie_update, Message().text(1, "older"));
    peer.notify(method::cookie_update, Message().text(1, "newer"));
    peer.notify(method::cookie_update, {});
    peer.notify({1, 2}, {});
    peer.notify(method::received_my_clan, my_clan(5, ""));
    peer.notify(method::channel_message, line("A", "after"));
    reply(method::send_message);
    must(session.send_chat(0, "hi"));
    EXPECT_EQ(text_of(session.take_pending_events()), "at 0: before | at 0: after");
    EXPECT_EQ(as_text(session.take_pending_cookie()->view()), "newer");

    must(pump(session));
    EXPECT_EQ(to_hex(last_heard().body), "0a021005");
    EXPECT_EQ(session.state().clan.snapshot().failure, "classic protocol error: WC3: classic response timed out");
}

TEST_F(Wc3Session, AnInvalidReplyFailsItsRequestAndChangesNothing)
{
    auto session = start_in_a();
    reply(method::send_message, Message().number(1, 1));
    EXPECT_EQ(session.send_chat(0, "hi").error().detail(), "SendMessage returned an unexpected body");
    reply(method::send_whisper, Message().text(2, "no"));
    EXPECT_EQ(session.send_whisper(7, "hi").error().detail(), "WC3: SendWhisper returned an unexpected body");
    reply(method::leave_channel, Message().number(1, 1));
    EXPECT_EQ(session.leave_channel(0).error().detail(), "WC3: LeaveChannel returned an unexpected body");
    reply(method::join_channel, about(""));
    EXPECT_EQ(session.join_public_channel_named("Zoë").error().detail(), "WC3: JoinChannel returned no channel id");

    peer.reply(method::send_whisper, ++token, {}, 3);
    EXPECT_EQ(session.send_whisper(7, "hi").error().detail(), "WC3: VorazaZovi.SendWhisper failed with status 3");
    EXPECT_EQ(session.state().channels.list().size(), 1u);
}

TEST_F(Wc3Session, LeavingDoesNotCloseAChannelThatReusesTheSlot)
{
    auto session = start_in_a();
    peer.notify(method::channel_removed, about("A"));
    peer.notify(method::channel_added, channel("B", {}));
    reply(method::leave_channel);
    must(session.leave_channel(0));
    EXPECT_EQ(text_of(session.take_pending_events()), "left A at 0 | entered B with 0 at 0");
}

TEST_F(Wc3Session, AFailedLeaveReportsTheChannelAgain)
{
    auto session = start_in_a();
    std::pair<std::function<void()>, char const*> const failures[] = {
        {[&] { peer.reply(method::leave_channel, ++token, {}, 3); }, "VorazaZovi.LeaveChannel failed with status 3"},
        {[&] { reply(method::leave_channel, Message().number(1, 1)); }, "LeaveChannel returned an unexpected body"},
        {[&] { ++token; }, "classic response timed out"},
    };
    for (auto const& [answer, complaint] : failures) {
        auto const revision = session.state().channels.roster_revision();
        answer();
        EXPECT_EQ(session.leave_channel(0).error().detail(), std::string("WC3: ") + complaint);
        EXPECT_EQ(text_of(session.take_pending_events()), "still in A with 1 at 0");
        EXPECT_GT(session.state().channels.roster_revision(), revision) << "the client gets the roster again";
    }

    peer.notify(method::channel_removed, about("A"));
    peer.reply(method::leave_channel, ++token, {}, 3);
    EXPECT_FALSE(session.leave_channel(0));
    EXPECT_EQ(text_of(session.take_pending_events()), "left A at 0");
}

TEST_F(Wc3Session, NotificationsBeforeAMalformedFrameAreApplied)
{
    Bytes burst;
    auto const last_words =
        must(ClassicFrame::encode(ClassicHeader::request(method::channel_message, 1), line("A", "bye")));
    must(wire::frames::encode_frame(burst, last_words, wire::frames::Opcode::Binary, std::nullopt));
    must(wire::frames::encode_frame(burst, hex("00"), wire::frames::Opcode::Binary, std::nullopt));
    for (bool const awaits_a_reply : {false, true}) {
        SCOPED_TRACE(awaits_a_reply);
        token = 0;
        auto session = start_in_a();
        peer.say(burst);
        EXPECT_FALSE(awaits_a_reply ? session.send_chat(0, "hi") : pump(session));
        EXPECT_EQ(text_of(session.take_pending_events()), "at 0: bye");
    }
}

TEST_F(Wc3Session, StartChecksEachReply)
{
    std::pair<Start, char const*> const cases[] = {
        {{.toons = Message().number(1, 1)}, "WC3: GetToons returned a non-bytes field"},
        {{.toons = Message().bytes(1, Message().number(1, 1).number(3, 1))}, "WC3: GetToons returned a malformed toon"},
        {{.version = Message().number(1, 1)}, "WC3: SetGameVersion returned an unexpected body"},
        {{.channels = Message().number(1, 1)}, "WC3: public channel list is malformed"},
        {{.channels = Message().text(2, "A")}, "WC3: public channel list is malformed"},
    };
    for (auto const& [replies, complaint] : cases) {
        token = 0;
        EXPECT_EQ(start(replies).error().detail(), complaint);
    }
}

TEST_F(Wc3Session, InvalidPublicChannelsAreSkipped)
{
    auto channels = Message().text(1, "").number(1, 1).text(1, std::string(4097, 'x')).text(2, "B");
    for (int count = 0; count <= 1024; ++count)
        channels.text(1, "A");
    EXPECT_EQ(must(start({.channels = channels})).public_channel_names(), std::vector<std::string>(1024, "A"));
}

TEST_F(Wc3Session, OneTimeoutCoversAllPublicChannels)
{
    Start const channels_a_to_e{.channels = Message().text(1, "A").text(1, "B").text(1, "C").text(1, "D").text(1, "E")};
    auto silent = must(start(channels_a_to_e));
    auto const sent = peer.heard_frames().size();
    EXPECT_TRUE(silent.enter_first_channel().error().is_timeout());
    EXPECT_EQ(peer.heard_frames().size(), sent + 1);

    token = 0;
    auto slow = must(start(channels_a_to_e));
    for (int count = 0; count < 5; ++count)
        peer.reply(method::join_channel, ++token, {}, 5);
    peer.time_per_read = 20s;
    auto const began = peer.clock.now();
    EXPECT_TRUE(slow.enter_first_channel().error().is_timeout());
    EXPECT_EQ(peer.clock.now() - began, 40s);
}

TEST_F(Wc3Session, StartsWithoutPublicChannelsButNeedsARosterAfterAJoin)
{
    auto without = must(start({.channels = {}}));
    must(without.enter_first_channel());
    EXPECT_EQ(text_of(without.take_pending_events()), "Battle.net advertised no public Warcraft III channels.");

    token = 0;
    auto session = must(start({}));
    reply(method::join_channel, about("A"));
    for (int count = 0; count < 5; ++count)
        peer.notify(method::subscribed, {});
    peer.time_per_read = 10s;
    EXPECT_EQ(session.enter_first_channel().error().detail(), "WC3 joined a public channel but received no roster");
}

} // namespace
} // namespace wc3
