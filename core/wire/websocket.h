#pragma once
#include "core/wire/frame_buffer.h"
#include "system/clock.h"
#include "system/random.h"

#include <array>
#include <memory>
#include <string>

namespace wire {

/// The two kinds of peers, which differ in how strictly they follow RFC 6455.
enum class Policy {
    /// Strict: every frame has a random mask, fragments are joined, a close is answered.
    FrontDoor,
    /// Lenient: data frames are sent with a mask of zeros, and each one received is a whole message, final or not.
    ClassicEdge,
};

struct WebSocketMessage {
    enum class Kind { Text, Binary, Ping, Pong, Close };

    Kind kind = Kind::Binary;
    /// For a close, its status and reason. With a classic edge, neither is sent or kept.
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

/// The timeout for one awaited message. Other messages before it don't extend the time.
struct Wait {
    Instant deadline;
    /// Makes the error for a missed deadline. If null, the error is the socket's timeout, or `held_open_error` if the
    /// peer has sent something else meanwhile.
    CoreError (*overdue)() = nullptr;
    /// Set if no message is due. A missed deadline and a wake both fail with `is_timeout()` then.
    net::Waker const* waker = nullptr;
};

/// The error for a peer that keeps the connection open but doesn't send the awaited message.
CoreError held_open_error();

/// An open WebSocket, on the client's side. It belongs to one thread.
class WebSocketStream {
public:
    /// A connection whose upgrade has succeeded.
    struct Upgraded {
        std::unique_ptr<net::Stream> stream;
        std::string key;
        /// Bytes that followed the response's head.
        Bytes early;
    };

    WebSocketStream(Upgraded, Policy, Duration timeout, Clock const&, Random&);

    CoreResult<> send_message(WebSocketMessage const&);
    /// Applies the payload transform.
    CoreResult<> send_binary(ByteView);
    /// Does not wait for the peer's close frame.
    CoreResult<> send_close();

    Wait begin_wait() const { return begin_wait(timeout_); }
    Wait begin_wait(Duration timeout) const { return {clock_->now() + timeout}; }
    /// For reading while no message is due. Ends at the deadline or when the waker fires. The waker must outlive the
    /// wait.
    static Wait begin_idle_wait(Instant deadline, net::Waker const& waker) { return {deadline, nullptr, &waker}; }

    /// Whether received bytes are left from which no message has been read.
    bool has_buffered_bytes() const { return !inbound_.empty(); }

    /// Returns the next message of any kind, after answering it if it is a ping. Can be called again after a timeout.
    CoreResult<WebSocketMessage> read_websocket_frame(Wait&);
    /// Returns the next message other than a ping or pong. Applies the payload transform to a binary one.
    CoreResult<WebSocketMessage> recv_payload(Wait&);
    CoreResult<Bytes> recv_binary(Wait&);
    CoreResult<Bytes> recv_binary();
    /// Also accepts a binary message, without the payload transform, if it is UTF-8.
    CoreResult<std::string> recv_text(Wait&);
    CoreResult<std::string> recv_text();

    void set_payload_transform(std::unique_ptr<PayloadTransform> transform) { transform_ = std::move(transform); }

    /// The Sec-WebSocket-Key that opened this connection.
    std::string const& key() const { return key_; }
    Clock const& clock() const { return *clock_; }
    net::ShutdownHandle shutdown_handle() const { return stream_->shutdown_handle(); }

private:
    /// A message of which some fragments have arrived. The buffer is wiped as it grows, since it may hold a credential.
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
    /// Filled for many frames at once: calling the random source costs more than masking a message.
    std::array<std::uint8_t, 256> masking_keys_{};
    std::size_t masking_key_bytes_left_ = 0;
};

} // namespace wire
