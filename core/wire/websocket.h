#pragma once
#include "core/wire/frame_buffer.h"
#include "system/clock.h"
#include "system/random.h"

#include <array>
#include <memory>
#include <string>

namespace wire {

/// The two kinds of peers, which keep RFC 6455 to different degrees.
enum class Policy {
    /// To the letter: every frame has a random mask, fragments are joined, a close is answered.
    FrontDoor,
    /// Data frames go out with a mask of zeros, and each one that comes is a whole message, final or not.
    ClassicEdge,
};

struct WebSocketMessage {
    enum class Kind { Text, Binary, Ping, Pong, Close };

    Kind kind = Kind::Binary;
    /// Of a close: its status and reason, which the classic edge neither sends nor keeps.
    Bytes payload;

    bool operator==(WebSocketMessage const&) const = default;
};

/// Scrambles the binary payloads of a connection. Neither step changes the length.
class PayloadTransform {
public:
    virtual ~PayloadTransform() = default;
    virtual Bytes encode(ByteView) = 0;
    virtual Bytes decode(ByteView) = 0;
};

/// The time allowed for one awaited message, however many others come before it.
struct Wait {
    Instant deadline;
    /// Makes the error for a missed deadline. Left out, a silent peer gives the socket's time-out, and one that sent
    /// anything else meanwhile has "held the connection open without answering".
    CoreError (*overdue)() = nullptr;
    /// Makes this a rest, in which nobody owes us a message. However it ends without one, the error `is_timeout()`.
    net::Waker const* waker = nullptr;
};

/// For a wait in which a silent peer is to blame as much as a talkative one.
CoreError held_open_error();

/// An open WebSocket, on the client's side. It belongs to one thread.
class WebSocketStream {
public:
    /// A connection whose upgrade has succeeded.
    struct Upgraded {
        std::unique_ptr<net::Stream> stream;
        std::string key;
        /// What arrived behind the answer's head.
        Bytes early;
    };

    WebSocketStream(Upgraded, Policy, Duration timeout, Clock const&, Random&);

    CoreResult<> send_message(WebSocketMessage const&);
    /// Through the payload transform.
    CoreResult<> send_binary(ByteView);
    /// Does not wait for the peer's answer.
    CoreResult<> send_close();

    Wait begin_wait() const { return begin_wait(timeout_); }
    Wait begin_wait(Duration timeout) const { return {clock_->now() + timeout}; }
    /// Until a message, the deadline or a wake, whichever is first. The waker must outlive it.
    static Wait begin_idle_wait(Instant deadline, net::Waker const& waker) { return {deadline, nullptr, &waker}; }

    /// Whether bytes have arrived that no read has given out yet.
    bool has_buffered_bytes() const { return !inbound_.empty(); }

    /// The next message of any kind; a ping has been answered by then. A read that ran out of time can be repeated.
    CoreResult<WebSocketMessage> read_websocket_frame(Wait&);
    /// The next message that is no ping or pong; a binary one has been through the payload transform.
    CoreResult<WebSocketMessage> recv_payload(Wait&);
    CoreResult<Bytes> recv_binary(Wait&);
    CoreResult<Bytes> recv_binary();
    /// Takes a binary message too, untransformed, if it is UTF-8.
    CoreResult<std::string> recv_text(Wait&);
    CoreResult<std::string> recv_text();

    void set_payload_transform(std::unique_ptr<PayloadTransform> transform) { transform_ = std::move(transform); }

    /// The Sec-WebSocket-Key that opened this connection.
    std::string const& key() const { return key_; }
    Clock const& clock() const { return *clock_; }
    net::ShutdownHandle shutdown_handle() const { return stream_->shutdown_handle(); }

private:
    /// A message of which some fragments have come. It grows, and leaves no copy of a credential behind in doing so.
    struct Unfinished {
        WebSocketMessage::Kind kind;
        SecretBuffer payload;
    };

    using MaybeMessage = CoreResult<std::optional<WebSocketMessage>>;

    CoreResult<> send_frame(frames::Opcode, ByteView payload);
    frames::MaskingKey masking_key_for(frames::Opcode);
    CoreResult<WebSocketMessage> skip_pings(Wait&);
    CoreResult<frames::DecodedFrame> next_frame(Wait const&);
    MaybeMessage accept_at_front_door(frames::DecodedFrame const&);
    MaybeMessage accept_at_classic_edge(frames::DecodedFrame const&);
    MaybeMessage join_fragment(frames::DecodedFrame const&);
    CoreResult<> answer_close(ByteView payload);
    CoreError socket_error(Error) const;

    std::unique_ptr<net::Stream> stream_;
    std::string key_;
    Policy policy_;
    Duration timeout_;
    Clock const* clock_;
    Random* random_;
    std::unique_ptr<PayloadTransform> transform_;

    FrameBuffer inbound_;
    std::optional<Unfinished> unfinished_;
    Bytes outbound_;
    bool close_sent_ = false;
    bool close_received_ = false;
    /// Drawn many at a time: asking the random source costs more than masking a message.
    std::array<std::uint8_t, 256> masking_keys_{};
    std::size_t masking_key_bytes_left_ = 0;
};

} // namespace wire
