#pragma once
#include "core/classic/frame.h"
#include "core/classic/scrambler.h"
#include "realm/front_door/server_socket.h"

#include <atomic>
#include <deque>
#include <mutex>

namespace realm {

/// The server's end of a classic connection. Any thread may send, and never waits for the client: the messages go
/// out in their order while the connection's own thread is in `next_request`.
class ClassicLink {
public:
    ClassicLink(ServerSocket, classic::Scrambler, net::ShutdownHandle);

    /// For the connection's thread. The client's acknowledgements are passed over.
    CoreResult<classic::ClassicFrame> next_request(Duration timeout = net::forever);
    /// For the connection's thread: sends what still waits.
    CoreResult<> finish();

    /// A status other than 0 is a refusal.
    void reply(classic::ClassicHeader const& request, ByteView body, std::uint64_t status = 0);
    void notify(classic::Method, ByteView body);
    /// Whether or not it is a frame.
    void send(ByteView message);

    /// Ends the connection, and with it a waiting `next_request`.
    void cut() const { shutdown_.shutdown(); }

private:
    void send_frame(classic::ClassicHeader const&, ByteView body);
    /// Whether more is waiting.
    CoreResult<bool> write_some();

    ServerSocket socket_;
    classic::Scrambler scrambler_;
    net::ShutdownHandle const shutdown_;
    net::Waker const waker_;
    std::atomic<std::uint32_t> next_token_ = 1;

    std::mutex mutex_;
    std::deque<Bytes> outbox_;
    std::size_t outbox_bytes_ = 0;
};

} // namespace realm
