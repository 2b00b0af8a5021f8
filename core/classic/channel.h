#pragma once
#include "core/classic/frame.h"
#include "core/classic/handoff.h"
#include "core/wire/websocket.h"

#include <deque>
#include <map>

namespace classic {

/// What the server has asked or told. It has been acknowledged already.
struct ClassicInboundRequest {
    Method method;
    SecretBuffer body;
};

/// Requests and replies in both directions, on the connection to a classic edge. It belongs to one thread, and reads
/// only while that thread waits in it.
class ClassicChannel {
public:
    /// Connects and sets the scrambler up. Game, clock and random source must outlive the channel.
    static CoreResult<ClassicChannel> open(ClassicGame const&, ClassicHandoff const&, ServiceProfile const&,
                                           Duration timeout, Clock const&, Random&);
    ClassicChannel(wire::WebSocketStream stream, ClassicGame const& game) : stream_(std::move(stream)), game_(&game) {}

    /// Sends a request and waits for its reply, whatever the status. The first acknowledgement that goes out
    /// meanwhile repeats the tag. Running out of time is an error that `is_timeout()`.
    CoreResult<ClassicFrame> call(Method, ByteView body, Duration timeout, std::optional<Bytes> request_tag = {});

    /// Sends a request and returns its token. The reply is kept for `take_reply`, whichever wait it arrives in.
    CoreResult<std::uint32_t> send_request(Method, ByteView body, std::optional<Bytes> request_tag = {});
    std::optional<ClassicFrame> take_reply(std::uint32_t token);
    /// A reply that comes after this is dropped.
    void give_up(std::uint32_t token) { awaited_.erase(token); }

    /// Takes in one frame that the service owes. Reaching the deadline first is an error that `is_timeout()`.
    CoreResult<> await_frame(Instant deadline);
    /// Takes in one frame. Reaching the deadline first, or being woken, is an error that `is_timeout()`.
    CoreResult<> listen(Instant deadline, net::Waker const&);

    /// Says goodbye, if the peer is still there to hear it.
    void close() { (void)stream_.send_close(); }

    wire::WebSocketStream const& stream() const { return stream_; }

    /// In the order of their arrival, for the session to take out.
    std::deque<ClassicInboundRequest> pending_requests;
    /// After the last token the Aurora dialect starts again at 0; the other has no more.
    std::uint32_t next_token = 1;

private:
    struct Awaited {
        Method method;
        std::optional<ClassicFrame> reply;
    };

    CoreResult<ClassicFrame> await_reply(std::uint32_t token, Duration timeout, std::optional<Bytes> request_tag);
    CoreResult<> take_in_frame(wire::Wait&, std::optional<Bytes>& tag_to_repeat);
    CoreResult<ClassicFrame> read_frame(wire::Wait&);
    CoreResult<> send_frame(ClassicHeader const&, ByteView body);
    void trace_message(std::string_view direction, ClassicHeader const&, std::size_t body_size) const;

    wire::WebSocketStream stream_;
    ClassicGame const* game_;
    std::map<std::uint32_t, Awaited> awaited_;
};

} // namespace classic
