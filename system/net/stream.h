#pragma once

#include "system/bytes.h"
#include "system/clock.h"
#include "system/net/address.h"
#include "system/result.h"

#include <memory>

class Descriptor;

namespace net {

/// No timeout.
inline constexpr Duration forever = Duration::max();

/// The error of a read after the peer has closed the connection.
Error end_of_stream();

/// Whether the peer closed the connection normally. False if the system reported a broken connection.
bool is_end_of_stream(Error const&);

/// The error for the `errno` value of a socket call. A timeout becomes `Closed`.
Error connection_error(int code);

/// Lets another thread end a blocked read early. Copies share one state.
class Waker {
public:
    Waker();

    /// Ends the read that blocks now, or else the next one that would block. Thread-safe.
    void wake() const;

private:
    friend class TcpStream;
    void reset() const;

    std::shared_ptr<Descriptor> event_;
};

/// Closes a connection from any thread at any time, even after the stream is gone. Blocked calls fail as `Closed`.
class ShutdownHandle {
public:
    ShutdownHandle() = default;
    explicit ShutdownHandle(std::weak_ptr<Descriptor> socket) : socket_(std::move(socket)) {}

    void shutdown() const;

private:
    std::weak_ptr<Descriptor> socket_;
};

/// A connection that carries bytes. Timeouts use the real clock; with a timeout of 0, calls don't block.
class Stream {
public:
    virtual ~Stream() = default;

    /// Reads at least one byte. At the end of the stream, the error's `is_closed()` is true. After a timeout or a wake,
    /// the error's `is_timeout()` is true: no bytes are lost, and the read can be repeated.
    virtual Result<std::size_t> read(std::span<std::uint8_t>, Duration timeout, Waker const* = nullptr) = 0;

    /// Writes all bytes. Any failure closes the connection, since half a message can't be taken back, and the error's
    /// `is_closed()` is true.
    virtual Result<> write(ByteView, Duration timeout) = 0;

    virtual ShutdownHandle shutdown_handle() const = 0;
    virtual Address peer() const = 0;
};

} // namespace net
