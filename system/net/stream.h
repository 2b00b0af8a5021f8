#pragma once

#include "system/bytes.h"
#include "system/clock.h"
#include "system/net/address.h"
#include "system/result.h"

#include <memory>

class Descriptor;

namespace net {

/// A time-out that never comes.
inline constexpr Duration forever = Duration::max();

/// What reading from a connection gives once it has ended.
Error end_of_stream();

/// Whether the peer ended the connection in order, rather than the system reporting that it broke.
bool is_end_of_stream(Error const&);

/// What a socket's error number means for its connection.
Error connection_error(int code);

/// Lets another thread end a blocked read early. Copies are the same waker.
class Waker {
public:
    Waker();

    /// Ends the read that waits now, or else the next one that would wait. Any thread may call it.
    void wake() const;

private:
    friend class TcpStream;
    void reset() const;

    std::shared_ptr<Descriptor> event_;
};

/// Ends a connection from any thread at any moment, even after the stream is gone. Blocked calls fail as closed.
class ShutdownHandle {
public:
    ShutdownHandle() = default;
    explicit ShutdownHandle(std::weak_ptr<Descriptor> socket) : socket_(std::move(socket)) {}

    void shutdown() const;

private:
    std::weak_ptr<Descriptor> socket_;
};

/// Bytes to and from a peer. Time-outs are in real time; zero only looks at what is there.
class Stream {
public:
    virtual ~Stream() = default;

    /// Reads at least one byte. The end of the stream is an error that `is_closed()`. Running out of time and being
    /// woken are both `is_timeout()`: nothing is lost, and the read can be repeated.
    virtual Result<std::size_t> read(std::span<std::uint8_t>, Duration timeout, Waker const* = nullptr) = 0;

    /// Writes everything or ends the connection, since half a message can't be taken back: any error `is_closed()`.
    virtual Result<> write(ByteView, Duration timeout) = 0;

    virtual ShutdownHandle shutdown_handle() const = 0;
    virtual Address peer() const = 0;
};

} // namespace net
