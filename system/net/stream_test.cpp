/*
 * Tests connections over real loopback sockets. One set of cases runs over both plain TCP and TLS;
 * the rest cover connecting, certificate checks, handshakes, split records and the server. Helpers
 * build a connected pair, and whatever would block the test's own thread runs in a future.
 */
#include "system/files.h"
#include "system/net/server.h"
#include "system/net/tls.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"
#include "system/testing/tools.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

#include <future>
#include <regex>
#include <thread>

namespace net {
namespace {

using testing::HasSubstr;

// For steps that should succeed; tests of timeouts pass their own short ones.
constexpr auto patience = hang_limit;

struct Ends {
    std::unique_ptr<Stream> client;
    std::unique_ptr<Stream> server;
};

std::pair<TcpStream, TcpStream> tcp_pair()
{
    // One thread is enough: the system completes the connection in the listener's queue before
    // accept is called.
    auto listener = must(Listener::open());
    auto client = must(TcpStream::connect(Address::loopback(listener.port()), patience));
    return {std::move(client), must(listener.accept(patience))};
}

Result<Ends> tls_pair(std::string_view host, Identity const& identity, TrustRoots const& roots)
{
    auto tcp = tcp_pair();
    // Both sides must take part in the handshake, so accepting needs its own thread. If connecting
    // fails, its socket closes, which ends the accept; the future is destroyed before the sockets
    // that its thread refers to.
    auto accepting = std::async([&] { return TlsStream::accept(std::move(tcp.second), identity, patience); });
    auto client = TRY(TlsStream::connect(std::move(tcp.first), host, roots, patience));
    auto server = must(accepting.get());
    return Ends{std::make_unique<TlsStream>(std::move(client)), std::make_unique<TlsStream>(std::move(server))};
}

// Returns what a single read delivers, at most 65,536 bytes, which may be just part of a message.
Result<std::string> read_some(Stream& stream, Duration timeout = patience, Waker const* waker = nullptr)
{
    Bytes buffer(1 << 16);
    buffer.resize(TRY(stream.read(buffer, timeout, waker)));
    return std::string(as_text(buffer));
}

/// Tests that every kind of `Stream` must pass.
class AnyStream : public testing::TestWithParam<std::string> {
protected:
    static Ends connect()
    {
        if (GetParam() == "tcp") {
            auto [client, server] = tcp_pair();
            return {std::make_unique<TcpStream>(std::move(client)), std::make_unique<TcpStream>(std::move(server))};
        }
        auto const authority = make_authority("Test");
        return must(tls_pair("localhost", must(issue_identity(authority, {"localhost"})), {authority.certificate_pem}));
    }

    // Built anew for each test, so a test may break its connection.
    Ends ends = connect();
};

INSTANTIATE_TEST_SUITE_P(Net, AnyStream, testing::Values("tcp", "tls"), [](auto const& info) { return info.param; });

TEST_P(AnyStream, TransfersMoreThanTheSocketBufferHolds)
{
    // These 12 MiB exceed the socket buffers, so the write has to wait for the reader several
    // times. The first 64 KiB are random and the rest stay zero.
    Bytes sent(12 << 20);
    SeededRandom().fill(std::span(sent).first(1 << 16));
    auto writing = std::async([&] { return ends.client->write(sent, patience); });
    std::string received;
    while (received.size() < sent.size())
        received += must(read_some(*ends.server));
    EXPECT_TRUE(writing.get());
    // Compared outside of EXPECT_EQ, which would print megabytes on failure.
    EXPECT_TRUE(received == as_text(sent));
}

TEST_P(AnyStream, ReadLosesNothingAfterATimeoutOrWake)
{
    EXPECT_TRUE(read_some(*ends.client, 5ms).error().is_timeout());

    Waker const waker;
    auto reading = std::async([&] { return read_some(*ends.client, forever, &waker); });
    // The wake may come before the read blocks. It must end the read either way, since the event
    // stays set until a wait consumes it.
    waker.wake();
    EXPECT_TRUE(reading.get().error().is_timeout());

    // The first wake was used up, so this read must still be waiting after 20 ms and then receive
    // the data.
    reading = std::async([&] { return read_some(*ends.client, forever, &waker); });
    EXPECT_EQ(reading.wait_for(20ms), std::future_status::timeout) << "one wake ends one read";
    must(ends.server->write(as_bytes("hello"), patience));
    EXPECT_EQ(must(reading.get()), "hello");
}

TEST_P(AnyStream, ShutdownFromAnotherThreadEndsABlockedRead)
{
    auto const handle = ends.client->shutdown_handle();
    auto reading = std::async([&] { return read_some(*ends.client, forever); });
    // This may also run before the read starts, which then fails in the same way.
    handle.shutdown();
    EXPECT_TRUE(reading.get().error().is_closed());

    // Races a shutdown against the stream's destruction. The handle holds a weak pointer, so it
    // either keeps the descriptor open during the call or finds it gone.
    std::jthread const racing([&] { handle.shutdown(); });
    ends.client.reset();
}

TEST_P(AnyStream, AClosedPeerCausesErrorsButNoSignal)
{
    must(ends.server->write(as_bytes("half a mess"), patience));
    ends.server.reset();
    // Bytes sent before the close must arrive before the end is reported.
    EXPECT_EQ(must(read_some(*ends.client)), "half a mess");
    EXPECT_TRUE(read_some(*ends.client).error().is_closed());

    Bytes const much(32 << 20);
    // The first write can partly succeed before the system learns that the peer is gone. The
    // second meets a connection known to be closed, where an unguarded send would raise SIGPIPE
    // and kill the test.
    EXPECT_TRUE(ends.client->write(much, patience).error().is_closed());
    EXPECT_TRUE(ends.client->write(much, patience).error().is_closed());
}

TEST_P(AnyStream, AWriteThatTimesOutClosesTheConnection)
{
    // Nobody reads, so 64 MiB fill the buffers and the write gets stuck.
    auto const written = ends.client->write(Bytes(64 << 20), 20ms);
    EXPECT_THAT(error_text(written), HasSubstr("timed out"));
    // The text still names the timeout, but the kind has become Closed.
    EXPECT_FALSE(written.error().is_timeout()) << "a retry would be pointless";

    // The peer drains what was sent before the timeout. It must then meet the end of the
    // connection rather than wait in vain, which shows that the socket was really shut down.
    auto rest = read_some(*ends.server);
    while (rest)
        rest = read_some(*ends.server);
    EXPECT_FALSE(rest.error().is_timeout());
}

TEST(Tcp, ReportsWhyItCannotConnect)
{
    // The temporary listener is destroyed at the end of this statement, which leaves a port where
    // nobody listens.
    auto const unused_port = must(Listener::open()).port();
    EXPECT_EQ(error_text(TcpStream::connect(Address::loopback(unused_port), patience)),
              "Connection refused (os error 111)");
}

TEST(Tcp, KeepAliveProbesIdleConnections)
{
    auto const ends = tcp_pair();
    auto const table = must(files::read_text("/proc/net/tcp"));
    // Matches the client's socket, and captures the time until its next probe, in hundredths of a second.
    std::smatch found;
    // The server's view of its peer supplies the client's port, which the table shows in
    // hexadecimal: 8080 would be 1F90. State 01 is an established connection, and timer 02
    // includes keep-alive.
    std::regex const row(fmt::format(R"(0100007F:{:04X} \w+:\w+ 01 \w+:\w+ 02:(\w+))", ends.second.peer().port));
    ASSERT_TRUE(std::regex_search(table, found, row)) << table;
    // The value is hexadecimal too. With probes after 30 s of silence it is at most about 3000, or
    // BB8, while the usual system default of two hours would give 720,000.
    EXPECT_LE(std::stoi(found[1], nullptr, 16), 60'00);
}

TEST(Tls, AcceptsOnlyTheNamedHostWithATrustedRoot)
{
    auto const authority = make_authority("Test");
    auto const identity = must(issue_identity(authority, {"door.localhost", "127.0.0.1"}));
    auto const stranger = make_authority("Stranger");

    struct Case {
        char const* host;
        std::string roots;
        char const* outcome;
    };
    // The first case puts the stranger's root in front, so it passes only if the client reads
    // beyond the first certificate. Text without any certificate fails before the handshake, with
    // an error of its own.
    Case const cases[] = {
        {"door.localhost", stranger.certificate_pem + authority.certificate_pem, "(no error)"},
        {"127.0.0.1", authority.certificate_pem, "(no error)"},
        {"other.localhost", authority.certificate_pem, "certificate refused: hostname mismatch"},
        {"127.0.0.2", authority.certificate_pem, "certificate refused: IP address mismatch"},
        {"door.localhost", stranger.certificate_pem, "certificate refused: unable to get local issuer certificate"},
        {"door.localhost", "", "certificate refused: unable to get local issuer certificate"},
        {"door.localhost", "scribble", "the trusted roots hold no certificate"},
        {"", authority.certificate_pem, "not a usable host name: "},
    };
    for (auto const& c : cases)
        EXPECT_EQ(error_text(tls_pair(c.host, identity, {c.roots})), c.outcome) << c.host;
}

TEST(Tls, TimesOutIfThePeerStallsDuringTheHandshake)
{
    auto [client, server] = tcp_pair();
    // The server sends six bytes and falls silent. It stays open until the test ends, since
    // closing it would cause an end of stream instead of a timeout.
    must(server.write(hex("16 03 03 00 50 02"), patience));
    EXPECT_TRUE(TlsStream::connect(std::move(client), "localhost", {}, 30ms).error().is_timeout());
}

TEST(Tls, ReadLosesNothingIfItTimesOutWithinARecord)
{
    auto const authority = make_authority("Test");
    // The client talks to one TCP pair and the server to another. The test carries the bytes
    // between them, so it can later deliver a record in pieces.
    auto near = tcp_pair();
    auto far = tcp_pair();
    auto const identity = must(issue_identity(authority, {"localhost"}));
    auto accepting = std::async([&] { return TlsStream::accept(std::move(far.second), identity, patience); });
    auto connecting = std::async(
        [&] { return TlsStream::connect(std::move(near.first), "localhost", {authority.certificate_pem}, patience); });
    // Forwards in both directions until the server is done. A read that times out yields empty
    // text, whose write does nothing. In TLS 1.3 the client's message completes the handshake, so
    // nothing is left to forward afterwards.
    while (accepting.wait_for(0s) != std::future_status::ready) {
        must(far.first.write(as_bytes(read_some(near.second, 1ms).value_or("")), patience));
        must(near.second.write(as_bytes(read_some(far.first, 1ms).value_or("")), patience));
    }
    auto client = must(connecting.get());
    auto server = must(accepting.get());

    must(server.write(as_bytes("in one record"), patience));
    auto const record = to_bytes(must(read_some(far.first)));
    // A record starts with a 5-byte header, so 9 bytes end 4 bytes into its body. The client must
    // keep them through the timeout and decrypt the record when the rest arrives.
    must(near.second.write(std::span(record).first(9), patience));
    EXPECT_TRUE(read_some(client, 10ms).error().is_timeout());
    must(near.second.write(std::span(record).subspan(9), patience));
    EXPECT_EQ(must(read_some(client)), "in one record");
}

TEST(Server, ClosesItsConnectionsOnDemandAndOnDestruction)
{
    // Each visitor gets a byte, and then its thread blocks until the connection is cut. The
    // optional lets the test choose when the server is destroyed.
    std::optional server = must(Server::start(0, [](TcpStream stream) {
        stream.write(as_bytes("!"), patience);
        read_some(stream, forever);
    }));
    auto const visit = [&] {
        auto stream = must(TcpStream::connect(Address::loopback(server->port()), patience));
        // The byte proves that the server has registered this connection, so a following cut must
        // reach it.
        EXPECT_EQ(must(read_some(stream)), "!");
        return stream;
    };

    auto first = visit();
    server->cut_connections();
    EXPECT_TRUE(read_some(first).error().is_closed());
    auto second = visit();
    // This would hang if the destructor didn't close the connection, because the serving thread
    // reads without a timeout.
    server.reset();
    EXPECT_TRUE(read_some(second).error().is_closed());
}

} // namespace
} // namespace net
