#pragma once
#include "core/classic/frame.h"
#include "core/classic/handoff.h"
#include "core/wire/websocket.h"

#include <deque>
#include <map>

namespace classic {

/// A request or notification from the server, already acknowledged.
struct ClassicInboundRequest {
    Method method;
    SecretBuffer body;
};

/// Exchanges requests and replies with a classic edge. It belongs to one thread, and reads only while a call waits.
class ClassicChannel {
public:
    /// Connects and sets up the scrambler. The game, the clock and the random source must outlive the channel.
    static CoreResult<ClassicChannel> open(ClassicGame const&, ClassicHandoff const&, ServiceProfile const&,
                                           Duration timeout, Clock const&, Random&);
    ClassicChannel(wire::WebSocketStream stream, ClassicGame const& game) : stream_(std::move(stream)), game_(&game) {}

    /// Sends a request and returns its reply, whatever the status. If the server sends requests of its own first, the
    /// first acknowledgement repeats `request_tag`. Fails with `is_timeout()` after a timeout.
    CoreResult<ClassicFrame> call(Method, ByteView body, Duration timeout, std::optional<Bytes> request_tag = {});

    /// Sends a request and returns its token. `take_reply` returns the reply, even if it arrives during another call.
    CoreResult<std::uint32_t> send_request(Method, ByteView body, std::optional<Bytes> request_tag = {});
    std::optional<ClassicFrame> take_reply(std::uint32_t token);
    /// Drops the reply if it still arrives.
    void give_up(std::uint32_t token) { awaited_.erase(token); }

    /// Reads one frame while a reply is due. Fails with `is_timeout()` if the deadline passes first.
    CoreResult<> await_frame(Instant deadline);
    /// Waits for one frame. Fails with `is_timeout()` if the deadline passes or the waker fires first.
    CoreResult<> listen(Instant deadline, net::Waker const&);

    /// Sends a close frame, whether the peer is still there or not.
    void close() { (void)stream_.send_close(); }

    wire::WebSocketStream const& stream() const { return stream_; }

    /// Requests of the server in order of arrival, until the session removes them.
    std::deque<ClassicInboundRequest> pending_requests;
    /// Wraps to 0 in the Aurora dialect. In the other, requests fail after the last token.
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
