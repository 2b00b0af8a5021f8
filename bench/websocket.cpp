// Processor time of 1 KiB messages through the WebSocket engine, against the same bytes through bare TLS.
#include "core/wire/websocket.h"
#include "bench/measure.h"
#include "system/net/server.h"
#include "system/net/tls.h"

namespace {

constexpr std::size_t message_size = 1024;
constexpr int round_trips = 10'000;
constexpr auto timeout = 60s;

// Unwraps a result or ends the benchmark with the error's text, because a failed exchange would
// otherwise count as a fast one.
template <class T, class E>
T need(Result<T, E> result)
{
    if (!result)
        panic(CoreError(result.error()).to_string());
    return take_value(std::move(result));
}

Bytes frame_of(ByteView payload, std::optional<wire::frames::MaskingKey> key)
{
    Bytes frame;
    need(wire::frames::encode_frame(frame, payload, wire::frames::Opcode::Binary, key));
    return frame;
}

// A read may return fewer bytes than requested, so the span shrinks by what arrived until nothing
// is left. After 1,000 of 1,028 bytes, for example, the next read asks for 28.
Result<> read_exactly(net::Stream& stream, std::span<std::uint8_t> into)
{
    while (!into.empty())
        into = into.subspan(TRY(stream.read(into, timeout)));
    return {};
}

} // namespace

int main()
{
    Bytes const payload(message_size, 'x');
    // WebSocket clients must mask their frames and servers must not, so only the question has a
    // key. That makes it four bytes longer than the answer.
    auto const question = frame_of(payload, 1);
    auto const answer = frame_of(payload, std::nullopt);

    // The server for both sides of the comparison reads as many bytes as a frame has, without parsing them, and
    // answers with a frame.
    auto const authority = net::make_authority("Measurement");
    auto const identity = need(net::issue_identity(authority, {"localhost"}));
    auto const server = need(net::Server::start(0, [&](net::TcpStream tcp) {
        auto tls = need(net::TlsStream::accept(std::move(tcp), identity, timeout));
        // Counts bytes only, so the engine has to send each message as one frame of exactly the
        // question's size. The loop ends when a read or a write fails, as it does once the client
        // closes the connection.
        for (Bytes heard(question.size()); read_exactly(tls, heard) && tls.write(answer, timeout);) {
        }
    }));
    auto const connect = [&] {
        auto tcp = need(net::TcpStream::connect(net::Address::loopback(server.port()), timeout));
        return std::make_unique<net::TlsStream>(
            need(net::TlsStream::connect(std::move(tcp), "localhost", {authority.certificate_pem}, timeout)));
    };

    // Starts directly with frames on a fresh TLS connection. The server above doesn't expect an
    // upgrade request.
    wire::WebSocketStream engine({connect()}, wire::Policy::FrontDoor, timeout, real_clock(), secure_random());
    auto const through_the_engine = [&] {
        need(engine.send_binary(payload));
        bench::keep(need(engine.recv_binary()));
    };

    auto const bare = connect();
    Bytes received(answer.size());
    // Sends the frame that was encoded beforehand, so that the baseline contains no work for
    // framing or masking.
    auto const through_bare_tls = [&] {
        need(bare->write(question, timeout));
        need(read_exactly(*bare, received));
    };

    auto const microseconds_of = [](auto const& round_trip) {
        return [&] {
            auto const seconds = bench::processor_time([&] {
                for (int i = 0; i < round_trips; ++i)
                    round_trip();
            });
            // A total of 0.25 s, for example, gives 25 µs a round trip.
            return seconds * 1e6 / round_trips;
        };
    };
    auto const costs = bench::compare(microseconds_of(through_the_engine), microseconds_of(through_bare_tls), 15);
    costs.ours.print("engine", "µs a message out and one in");
    costs.baseline.print("bare TLS", "µs");
    costs.ratio.print("ratio");
    return bench::Verdict().at_most("engine / bare TLS", costs.ratio.median(), 1.1).conclude();
}
