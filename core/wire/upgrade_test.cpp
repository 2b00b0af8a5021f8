#include "core/wire/upgrade.h"

#include "core/capture/capture_store.h"
#include "core/wire/connect.h"
#include "core/wire/testing/scripted_peer.h"
#include "system/net/tcp.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

#include <thread>

namespace wire {
namespace {

// The key and its accept value are the example of RFC 6455.
UpgradeRequest const request{"edge.example:443", "/v1?x=1", "chat", "dGhlIHNhbXBsZSBub25jZQ=="};
std::string const status = "HTTP/1.1 101 Switching Protocols\r\n";
std::string const upgrade = "Upgrade: WebSocket\r\nConnection: keep-alive, Upgrade\r\n";
std::string const accept = "Sec-WebSocket-Accept: s3pPLMBiTxaQ9kYGzzhZRbK+xOo=\r\n";
std::string const protocol = "Sec-WebSocket-Protocol: chat\r\n";

std::string outcome(decltype(&front_door_upgrade) perform, std::string const& answer)
{
    ScriptedPeer peer;
    peer.closes_at_the_end = true;
    peer.say(as_bytes(answer));
    auto const upgraded = perform(peer.stream(), request, ScriptedPeer::timeout);
    return upgraded ? "upgraded" : upgraded.error().detail();
}

TEST(Upgrade, SendsHeadersInOrderAndKeepsBytesAfterTheResponse)
{
    ScriptedPeer peer;
    peer.say(as_bytes(status + accept + protocol + "\r\n\x82\x01z"));
    auto upgraded = must(classic_edge_upgrade(peer.stream(), request, ScriptedPeer::timeout));
    EXPECT_EQ(as_text(peer.heard), "GET /v1?x=1 HTTP/1.1\r\nHost: edge.example:443\r\nUpgrade: websocket\r\n"
                                   "Connection: Upgrade\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n"
                                   "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Protocol: chat\r\n\r\n");

    WebSocketStream socket(std::move(upgraded), Policy::ClassicEdge, 1s, peer.clock, secure_random());
    EXPECT_EQ(socket.key(), request.key);
    EXPECT_EQ(must(socket.recv_binary()), to_bytes("z"));
}

TEST(Upgrade, RefusesIncorrectResponsesWithExceptionsForTheClassicEdge)
{
    auto const of_size = [](std::size_t size) {
        auto const head = status + upgrade + accept + protocol + "X: ";
        return head + std::string(size - head.size() - 4, 'x') + "\r\n\r\n";
    };
    std::string const failed = "BGS websocket handshake failed: ";
    struct Case {
        std::string answer, at_front_door, at_classic_edge;
    };
    Case const cases[] = {
        {of_size(65'536), "upgraded", "upgraded"},
        {of_size(65'537), failed + "upgrade headers exceed 65536 bytes", "upgrade headers exceed 65536 bytes"},
        {status + accept + protocol + "\r\n", failed + "the answer does not confirm the upgrade", "upgraded"},
        {status + "no header\r\n SEC-WEBSOCKET-ACCEPT :  s3pPLMBiTxaQ9kYGzzhZRbK+xOo= \r\n" + protocol + "\r\n",
         failed + "the answer is not HTTP/1.1", "upgraded"},
        {status + upgrade + accept + protocol + "Sec-WebSocket-Extensions: zip\r\n\r\n",
         failed + "the server chose an extension that was not offered", "upgraded"},
        {"HTTP/1.1 403 No\r\nWhy: not\r\n\r\n", failed + R"(the server answered "HTTP/1.1 403 No")",
         "classic upgrade rejected: HTTP/1.1 403 No (response: HTTP/1.1 403 No | Why: not |  | )"},
        {status + upgrade + "Sec-WebSocket-Accept: wrong\r\n" + accept + protocol + "\r\n",
         failed + "the answer has an invalid Sec-WebSocket-Accept",
         "classic edge returned an invalid Sec-WebSocket-Accept"},
        {status + upgrade + accept + "\r\n", "Battle.net selected an unexpected websocket subprotocol",
         "classic edge selected an unexpected websocket subprotocol"},
        {status, failed + "server closed during the upgrade", "server closed during the upgrade"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.answer.substr(0, 200));
        EXPECT_EQ(outcome(front_door_upgrade, c.answer), c.at_front_door);
        EXPECT_EQ(outcome(classic_edge_upgrade, c.answer), c.at_classic_edge);
    }
}

TEST(Upgrade, CapturesEveryResponseAcceptedOrNot)
{
    for (auto const perform : {front_door_upgrade, classic_edge_upgrade}) {
        for (auto const& answer : {status + upgrade + accept + protocol, std::string("HTTP/1.1 403 No\r\n")}) {
            inspect::capture_store().clear();
            outcome(perform, answer + "Set-Cookie: secret\r\n\r\n");
            auto const captured = inspect::capture_store().records_since();
            ASSERT_EQ(captured.size(), 1U);
            auto const& http = std::get<inspect::HttpCapture>(*captured[0].traffic);
            EXPECT_EQ(http.status, answer.starts_with(status) ? 101 : 403);
            EXPECT_EQ(http.target, "wss://edge.example:443/v1?x=<redacted>");
            EXPECT_EQ(http::find_header(http.headers, "Set-Cookie"), "<redacted>");
        }
    }
}

TEST(Upgrade, ASlowResponseDoesNotExtendTheTimeout)
{
    auto listener = must(net::Listener::open(0));
    auto near = must(net::TcpStream::connect(net::Address::loopback(listener.port()), 1min));
    std::jthread trickle([far = must(listener.accept(1min))]() mutable {
        for (auto const letter : status + accept + protocol + "\r\n") {
            std::this_thread::sleep_for(10ms);
            if (!far.write(as_bytes(std::string(1, letter)), 1min))
                return;
        }
    });
    auto const upgraded = classic_edge_upgrade(std::make_unique<net::TcpStream>(std::move(near)), request, 100ms);
    EXPECT_TRUE(!upgraded && upgraded.error().is_timeout());
}

TEST(Upgrade, TheUriForTheProtocolViewerHasNoQueryValues)
{
    EXPECT_EQ((UpgradeRequest{"edge:1", "/v1?t=secret=&secret&c2VjcmV0IQ=="}.shown_uri()),
              "wss://edge:1/v1?t=<redacted>&<redacted>&<redacted>");
    EXPECT_EQ((UpgradeRequest{"edge:1", "/v1"}.shown_uri()), "wss://edge:1/v1");
}

TEST(Upgrade, RejectsBlanksAndControlCharactersInTheRequest)
{
    auto const refused = "transport error: invalid BGS URI: it has a blank or a control character";
    EXPECT_EQ(error_text(connect_websocket("localhost", 1, 1s, {.path = "/a\r\nX: y"})), refused);
    EXPECT_EQ(error_text(connect_websocket("localhost", 1, 1s, {.path = "/a b"})), refused);
    EXPECT_EQ(error_text(connect_websocket("local\thost", 1, 1s, {})), refused);
    EXPECT_EQ(error_text(connect_websocket("localhost", 1, 1s, {.sub_protocol = "a\r\nX: y"})),
              "transport error: invalid BGS request: the sub-protocol has a blank or a control character");
}

} // namespace
} // namespace wire
