#pragma once
#include "core/classic/frame.h"
#include "core/classic/scrambler.h"
#include "realm/front_door/server_socket.h"

#include <atomic>
#include <deque>
#include <mutex>

namespace realm {

/// The server's end of a classic connection. Any thread may send, and never waits for the client: messages are queued,
/// and the connection's own thread writes them in `next_request`.
class ClassicLink {
public:
    ClassicLink(ServerSocket, classic::Scrambler, net::ShutdownHandle);

    /// Only for the connection's thread. Skips the client's acknowledgements.
    CoreResult<classic::ClassicFrame> next_request(Duration timeout = net::forever);
    /// Only for the connection's thread. Writes all queued messages.
    CoreResult<> finish();

    /// A status other than 0 refuses the request.
    void reply(classic::ClassicHeader const& request, ByteView body, std::uint64_t status = 0);
    void notify(classic::Method, ByteView body);
    /// Sends any bytes as one message, even if they aren't a valid frame.
    void send(ByteView message);

    /// Ends the connection and a blocked `next_request`.
    void cut() const { shutdown_.shutdown(); }

private:
    void send_frame(classic::ClassicHeader const&, ByteView body);
    /// Writes some queued messages. Returns whether any are left.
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
