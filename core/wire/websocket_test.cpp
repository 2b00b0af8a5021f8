#include "core/wire/websocket.h"

#include "core/wire/testing/scripted_peer.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace wire {
namespace {

using Kind = WebSocketMessage::Kind;
using Messages = std::vector<WebSocketMessage>;

constexpr auto held_open = "transport error: Battle.net held the connection open without answering";

Messages read_all(WebSocketStream& socket)
{
    Messages messages;
    auto wait = socket.begin_wait();
    while (auto message = socket.read_websocket_frame(wait))
        messages.push_back(*std::move(message));
    return messages;
}

TEST(WebSocket, GivesTheSameMessagesWhereverTheStreamIsSplit)
{
    Bytes const long_payload(300, 0xab);
    auto line = hex("82 03 010203   01 02 68c3   89 01 07   80 01 a9   82 00   82 7e 012c");
    append(line, long_payload);
    append(line, hex("88 02 03e8"));
    Messages const expected{{Kind::Binary, hex("010203")}, {Kind::Ping, hex("07")},
                            {Kind::Text, to_bytes("hé")},  {Kind::Binary, {}},
                            {Kind::Binary, long_payload},  {Kind::Close, hex("03e8")}};

    for (std::size_t cut = 1; cut < line.size(); ++cut) {
        SCOPED_TRACE(cut);
        ScriptedPeer peer;
        auto socket = peer.websocket(Policy::FrontDoor);
        // The first read times out at the cut, which must lose no bytes.
        peer.say(ByteView(line).first(cut));
        auto messages = read_all(socket);
        peer.say(ByteView(line).subspan(cut));
        std::ranges::move(read_all(socket), std::back_inserter(messages));

        ASSERT_EQ(messages, expected);
        ASSERT_EQ(peer.heard_payloads(), (std::vector{hex("07"), hex("03e8")}));
    }
}

TEST(WebSocket, EachPolicyHasItsOwnErrorTexts)
{
    struct Case {
        Policy policy;
        char const* line;
        char const* text;
    };
    Case const cases[] = {
        {Policy::FrontDoor, "82 81 00000000 01", "the server sent a masked frame"},
        {Policy::FrontDoor, "80 00", "a continuation frame has nothing to continue"},
        {Policy::FrontDoor, "02 00 82 00", "a message began inside another"},
        {Policy::FrontDoor, "81 01 ff", "text message is not valid UTF-8"},
        {Policy::FrontDoor, "83 00", "unexpected frame opcode 3"},
        {Policy::FrontDoor, "88 00", "transport error: websocket received a close frame"},
        {Policy::FrontDoor, "82 05 00", "websocket connection failed: closed"},
        {Policy::ClassicEdge, "80 00", "bgs protocol error: unexpected frame opcode 0"},
        {Policy::ClassicEdge, "81 01 ff", "bgs protocol error: text frame is not valid UTF-8"},
        {Policy::ClassicEdge, "81 01 61", "bgs protocol error: websocket received a text message"},
        {Policy::ClassicEdge, "82 05 00", "transport error: server closed the connection"},
    };
    for (auto const& c : cases) {
        ScriptedPeer peer;
        peer.closes_at_the_end = true;
        peer.say(hex(c.line));
        EXPECT_EQ(error_text(peer.websocket(c.policy).recv_binary()), c.text) << c.line;
    }
}

TEST(WebSocket, FragmentsMayNotAddUpBeyondTheLimit)
{
    ScriptedPeer peer;
    peer.say(hex("02 7f 0000000001000000"));
    for (std::size_t sent = 0; sent < frames::payload_limit; sent += 65'536)
        peer.say(Bytes(65'536));
    peer.say(hex("80 01 00"));
    EXPECT_EQ(error_text(peer.websocket(Policy::FrontDoor).recv_binary()),
              "message exceeds the limit of 16777216 bytes");
}

TEST(WebSocket, TheFrontDoorGetsAFreshMaskEachTimeAndNothingAfterTheClose)
{
    ScriptedPeer peer;
    auto socket = peer.websocket(Policy::FrontDoor);
    std::set<Bytes> frames;
    for (int i = 0; i < 200; ++i) {
        must(socket.send_binary(hex("01")));
        frames.insert(std::exchange(peer.heard, {}));
    }
    EXPECT_EQ(frames.size(), 200u);

    must(socket.send_close());
    EXPECT_EQ(error_text(socket.send_binary({})), "the websocket is already closed");
}

TEST(WebSocket, TheClassicEdgeHasZeroMasksAndNoFragments)
{
    ScriptedPeer peer;
    auto socket = peer.websocket(Policy::ClassicEdge);
    must(socket.send_binary(hex("0102030405")));
    EXPECT_EQ(std::exchange(peer.heard, {}), hex("82 85 00000000 0102030405"));
    EXPECT_FALSE(socket.send_message({Kind::Ping}));

    peer.say(hex("01 01 61   82 81 01020304 06   89 02 0708   88 02 03e8"));
    EXPECT_EQ(read_all(socket),
              (Messages{{Kind::Text, hex("61")}, {Kind::Binary, hex("07")}, {Kind::Pong, hex("0708")}, {Kind::Close}}));
    must(socket.send_message({Kind::Close, hex("03e8")}));
    EXPECT_EQ(peer.heard_payloads(), (std::vector{hex("0708"), Bytes()}));
    EXPECT_NE(Bytes(&peer.heard[2], &peer.heard[6]), Bytes(4)) << "the pong's mask";
}

TEST(WebSocket, TheTransformTouchesBinaryPayloadsOnly)
{
    struct Shift final : PayloadTransform {
        Bytes encode(ByteView bytes) override { return {static_cast<std::uint8_t>(bytes[0] + 1)}; }
        Bytes decode(ByteView bytes) override { return {static_cast<std::uint8_t>(bytes[0] - 1)}; }
    };
    ScriptedPeer peer;
    auto socket = peer.websocket(Policy::ClassicEdge);
    socket.set_payload_transform(std::make_unique<Shift>());

    must(socket.send_binary(as_bytes("a")));
    must(socket.send_message({Kind::Text, to_bytes("a")}));
    EXPECT_EQ(peer.heard_payloads(), (std::vector{to_bytes("b"), to_bytes("a")}));

    peer.say(hex("82 01 62   82 01 62   82 01 ff"));
    EXPECT_EQ(must(socket.recv_binary()), to_bytes("a"));
    EXPECT_EQ(must(socket.recv_text()), "b");
    EXPECT_EQ(error_text(socket.recv_text()), "bgs protocol error: websocket binary message is not valid UTF-8");
}

TEST(WebSocket, PingsAndPartialFramesDoNotExtendTheTimeout)
{
    for (auto const& [opening, piece] : {std::pair{"89 00", "89 00"}, std::pair{"82 7d", "00"}}) {
        ScriptedPeer peer;
        peer.time_per_read = 11s;
        auto const start = peer.clock.now();
        peer.say(hex(opening));
        for (int i = 0; i < 100; ++i)
            peer.say(hex(piece));
        EXPECT_EQ(error_text(peer.websocket(Policy::FrontDoor).recv_binary()), held_open);
        EXPECT_EQ(peer.clock.now() - start, 33s);
    }

    ScriptedPeer silent;
    EXPECT_TRUE(silent.websocket(Policy::ClassicEdge).recv_binary().error().is_timeout());
}

TEST(WebSocket, ACloseIsEchoedOnlyIfValidAndEndsTheStream)
{
    struct Case {
        char const* payload;
        char const* answer;
    };
    Case const cases[] = {{"", ""},         {"03e8 6f6b", "03e8"}, {"03f6", "03f6"}, {"1387", "1387"},
                          {"03", "03ea"},   {"0000", "03ea"},      {"03e7", "03ea"}, {"03ec", "03ea"},
                          {"03ee", "03ea"}, {"03f7", "03ea"},      {"1388", "03ea"}, {"03e8 ff", "03ef"}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.payload);
        ScriptedPeer peer;
        auto socket = peer.websocket(Policy::FrontDoor);
        peer.say_frame(frames::Opcode::Close, hex(c.payload));
        peer.say(hex("82 01 07"));
        EXPECT_FALSE(socket.recv_binary());
        EXPECT_EQ(peer.heard_payloads(), std::vector<Bytes>{hex(c.answer)});

        auto const behind = socket.recv_binary();
        EXPECT_TRUE(!behind && behind.error().is_closed());
    }
}

TEST(WebSocket, AnIdleWaitTimesOutWithoutLosingData)
{
    for (auto const policy : {Policy::FrontDoor, Policy::ClassicEdge}) {
        ScriptedPeer peer;
        peer.time_per_read = 11s;
        auto socket = peer.websocket(policy);
        net::Waker const waker;
        auto const wait_for = [&](Duration time) {
            auto wait = socket.begin_idle_wait(peer.clock.now() + time, waker);
            return socket.recv_text(wait);
        };

        peer.say(hex("89 00"));
        EXPECT_TRUE(wait_for(1min).error().is_timeout());
        peer.say(hex("81 02 68"));
        peer.say(hex("69"));
        EXPECT_TRUE(wait_for(1s).error().is_timeout());
        EXPECT_TRUE(socket.has_buffered_bytes());
        EXPECT_EQ(must(wait_for(-1s)), "hi") << "received messages are read even after the deadline";

        peer.closes_at_the_end = true;
        EXPECT_TRUE(wait_for(1min).error().is_closed());
    }
}

TEST(WebSocket, ManyPingsDoNotBlockAnIdleWait)
{
    ScriptedPeer peer;
    auto socket = peer.websocket(Policy::ClassicEdge);
    for (int count = 0; count < 1000; ++count)
        peer.say(hex("89 00"));
    peer.say(hex("82 01 07"));

    net::Waker const waker;
    auto wait = socket.begin_idle_wait(peer.clock.now() + 1min, waker);
    auto const ended = socket.recv_binary(wait);
    ASSERT_TRUE(!ended && ended.error().is_timeout());
    EXPECT_EQ(must(socket.recv_binary()), hex("07"));
    EXPECT_EQ(peer.heard_payloads().size(), 1000U);
}

TEST(WebSocket, SurvivesNoise)
{
    SeededRandom random;
    for (int round = 0; round < 400; ++round) {
        ScriptedPeer peer;
        // Pure noise would nearly always fail on the reserved bits of its first byte.
        for (int frame = 0; frame < 4; ++frame) {
            auto const [first, second] = random.bytes<2>();
            Bytes bytes(2 + (second & 0x7f) + random.below(8) / 7);
            random.fill(bytes);
            bytes[0] = first & 0x8b;
            bytes[1] = second;
            peer.say(bytes);
        }
        auto socket = peer.websocket(round % 2 ? Policy::FrontDoor : Policy::ClassicEdge);
        for (auto const& message : read_all(socket))
            ASSERT_LT(message.payload.size(), 4 * 130u);
    }
}

} // namespace
} // namespace wire
