/*
 * Connects, accepts and moves bytes over non-blocking TCP sockets. Calls are tried first and wait
 * for the socket only if they would block, with one deadline for all repetitions. A read that
 * times out leaves the connection usable, while a failed write shuts it down. Streams and
 * listeners own their descriptor through a shared pointer, and shutdown handles refer to it
 * weakly.
 */
#include "system/net/tcp.h"

#include "system/descriptor.h"

#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace net {
namespace {

// Waiting happens in wait_until rather than in the socket calls, so that timeouts and wakes work.
// Close-on-exec keeps the sockets from programs started later.
constexpr int socket_flags = SOCK_CLOEXEC | SOCK_NONBLOCK;

/// By default, the system notices a dead connection only after 15 minutes. Until then, lost chat lines look sent.
constexpr auto longest_unacknowledged = 60s;

/// TCP keep-alive detects a connection that dies while nothing is sent. If no probe is answered, the system closes the
/// connection `longest_unacknowledged` after the last byte received.
constexpr auto idle_before_probe = 30s;
// After the last byte received, probes leave at about 30, 40 and 50 s. The user timeout, not a
// number of probes, then ends the connection at 60 s.
constexpr auto probe_interval = 10s;

/// An address in the form that socket calls use.
struct NativeAddress {
    sockaddr_storage storage{};
    // Starts as the full capacity, because accept4 and getsockname read it as a limit before they
    // store the real size.
    socklen_t size = sizeof storage;

    sockaddr* get() { return reinterpret_cast<sockaddr*>(&storage); }
};

NativeAddress to_native(Address const& address)
{
    NativeAddress native;
    if (address.family == Address::Family::V4) {
        // The port is converted to network byte order, but the IP bytes are already in that order
        // and are copied as they are.
        sockaddr_in v4{.sin_family = AF_INET, .sin_port = htons(address.port)};
        std::memcpy(&v4.sin_addr, address.ip.data(), sizeof v4.sin_addr);
        std::memcpy(&native.storage, &v4, sizeof v4);
    } else {
        sockaddr_in6 v6{.sin6_family = AF_INET6, .sin6_port = htons(address.port)};
        std::memcpy(&v6.sin6_addr, address.ip.data(), sizeof v6.sin6_addr);
        std::memcpy(&native.storage, &v6, sizeof v6);
    }
    return native;
}

void set_option(Descriptor const& socket, int level, int option, int value)
{
    setsockopt(socket.number(), level, option, &value, sizeof value);
}

int pending_error(Descriptor const& socket)
{
    int code = 0;
    socklen_t size = sizeof code;
    // Reading SO_ERROR also clears it. If the query itself fails, its own error is returned.
    return getsockopt(socket.number(), SOL_SOCKET, SO_ERROR, &code, &size) == 0 ? code : errno;
}

// Must directly follow the failed call, before anything else changes errno. An interrupted call
// counts too: the wait returns at once if the socket is ready, and the call is repeated.
bool would_block()
{
    return errno == EAGAIN || errno == EINTR;
}

} // namespace

TcpStream::TcpStream(Descriptor socket, Address peer)
    : socket_(std::make_shared<Descriptor>(std::move(socket))), peer_(peer)
{
    set_option(*socket_, IPPROTO_TCP, TCP_NODELAY, 1);
    set_option(*socket_, IPPROTO_TCP, TCP_USER_TIMEOUT, longest_unacknowledged / 1ms);
    set_option(*socket_, SOL_SOCKET, SO_KEEPALIVE, 1);
    set_option(*socket_, IPPROTO_TCP, TCP_KEEPIDLE, idle_before_probe / 1s);
    set_option(*socket_, IPPROTO_TCP, TCP_KEEPINTVL, probe_interval / 1s);
}

Result<TcpStream> TcpStream::connect(Address const& address, Duration timeout)
{
    auto native = to_native(address);
    auto socket = TRY(Descriptor::adopt(::socket(native.storage.ss_family, SOCK_STREAM | socket_flags, 0)));
    // A non-blocking connect normally reports EINPROGRESS. The socket becomes writable on success
    // and on failure alike, so the pending error below has to tell them apart.
    if (::connect(socket.number(), native.get(), native.size) != 0 && errno != EINPROGRESS)
        return fail(os_error(errno));
    TRY(wait_until(socket, Readiness::Writable, Deadline(timeout)));
    if (auto const code = pending_error(socket))
        return fail(os_error(code));
    return TcpStream(std::move(socket), address);
}

// The buffer must not be empty, since a count of 0 is taken for the end of the stream.
Result<std::size_t> TcpStream::read(std::span<std::uint8_t> buffer, Duration timeout, Waker const* waker)
{
    for (Deadline const deadline(timeout);;) {
        auto const count = recv(socket_->number(), buffer.data(), buffer.size(), 0);
        if (count > 0)
            return static_cast<std::size_t>(count);
        if (count == 0)
            return fail(end_of_stream());
        if (!would_block())
            return fail(connection_error(errno));
        TRY(wait(Readiness::Readable, deadline, waker));
    }
}

Result<> TcpStream::write(ByteView bytes, Duration timeout)
{
    for (Deadline const deadline(timeout); !bytes.empty();) {
        // May send just a part; the loop continues with the rest. Without MSG_NOSIGNAL, a closed
        // connection would raise SIGPIPE, which kills the process by default.
        auto const count = send(socket_->number(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count >= 0) {
            bytes = bytes.subspan(count);
            continue;
        }
        auto const room = would_block() ? wait(Readiness::Writable, deadline) : fail(os_error(errno));
        if (!room)
            return abandon_write(room.error());
    }
    return {};
}

Result<> TcpStream::abandon_write(Error error) const
{
    // This also ends a read that blocks in another thread.
    shutdown_handle().shutdown();
    // `TimedOut` would invite a retry, but the connection is closed.
    error.kind = Error::Kind::Closed;
    return fail(std::move(error));
}

Result<> TcpStream::wait(Readiness readiness, Deadline deadline, Waker const* waker) const
{
    auto ready = wait_until(*socket_, readiness, deadline, waker ? waker->event_.get() : nullptr);
    // Consumes the wake that ended this wait, or the next read would end early as well. A wake
    // that arrives while the wait succeeds stays set for a later one.
    if (!ready && waker)
        waker->reset();
    return ready;
}

Listener::Listener(Descriptor socket, std::uint16_t port)
    : socket_(std::make_shared<Descriptor>(std::move(socket))), port_(port)
{}

Result<Listener> Listener::open(std::uint16_t port)
{
    auto socket = TRY(Descriptor::adopt(::socket(AF_INET, SOCK_STREAM | socket_flags, 0)));
    // Must precede bind. It lets a fixed port be reused while old connections linger in TIME_WAIT.
    set_option(socket, SOL_SOCKET, SO_REUSEADDR, 1);
    auto native = to_native(Address::loopback(port));
    // For port 0, getsockname tells which port the system chose.
    if (bind(socket.number(), native.get(), native.size) != 0 || listen(socket.number(), SOMAXCONN) != 0 ||
        getsockname(socket.number(), native.get(), &native.size) != 0)
        return fail(os_error(errno));
    return Listener(std::move(socket), Address::from_native(*native.get()).port);
}

Result<TcpStream> Listener::accept(Duration timeout)
{
    for (Deadline const deadline(timeout);;) {
        NativeAddress peer;
        // On Linux an accepted socket doesn't inherit the listener's flags, so they are passed
        // again.
        if (Descriptor socket{accept4(socket_->number(), peer.get(), &peer.size, socket_flags)})
            return TcpStream(std::move(socket), Address::from_native(*peer.get()));
        // Linux reports EINVAL once the listener has been shut down, which is how a shutdown
        // handle ends an accept loop.
        if (errno == EINVAL)
            return fail(end_of_stream());
        // ECONNABORTED concerns a single client that gave up early, so the listener carries on.
        if (!would_block() && errno != ECONNABORTED)
            return fail(os_error(errno));
        TRY(wait_until(*socket_, Readiness::Readable, deadline));
    }
}

} // namespace net
