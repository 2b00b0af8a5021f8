#pragma once

#include "system/net/stream.h"

class Deadline;
enum class Readiness;

namespace net {

/// A TCP connection that sends without delay. One thread may read while another writes.
class TcpStream final : public Stream {
public:
    static Result<TcpStream> connect(Address const&, Duration timeout);

    TcpStream(TcpStream&&) = default;
    TcpStream& operator=(TcpStream&&) = default;

    Result<std::size_t> read(std::span<std::uint8_t>, Duration timeout, Waker const* = nullptr) override;
    Result<> write(ByteView, Duration timeout) override;
    ShutdownHandle shutdown_handle() const override { return ShutdownHandle(socket_); }
    Address peer() const override { return peer_; }

private:
    friend class Listener;
    friend class TlsStream;

    TcpStream(Descriptor, Address peer);
    Result<> wait(Readiness, Deadline, Waker const* = nullptr) const;
    Result<> abandon_write(Error) const;

    std::shared_ptr<Descriptor> socket_;
    Address peer_;
};

/// Accepts connections on the loopback address.
class Listener {
public:
    /// Port 0 lets the system choose.
    static Result<Listener> open(std::uint16_t port = 0);

    Result<TcpStream> accept(Duration timeout = forever);
    std::uint16_t port() const { return port_; }
    ShutdownHandle shutdown_handle() const { return ShutdownHandle(socket_); }

private:
    Listener(Descriptor, std::uint16_t port);

    std::shared_ptr<Descriptor> socket_;
    std::uint16_t port_;
};

} // namespace net
