#pragma once

#include "system/net/certificates.h"
#include "system/net/tcp.h"

struct ssl_st;

namespace net {

/// TLS 1.2 or newer over TCP. Only one thread may use it at a time; others use the shutdown handle or a waker.
class TlsStream final : public Stream {
public:
    /// Performs the client's handshake. The certificate must chain to a trusted root and match `host`, a name or an
    /// address.
    static Result<TlsStream> connect(TcpStream, std::string_view host, TrustRoots const&, Duration timeout);
    /// Performs the server's handshake.
    static Result<TlsStream> accept(TcpStream, Identity const&, Duration timeout);

    TlsStream(TlsStream&&) = default;
    TlsStream& operator=(TlsStream&&) = default;
    ~TlsStream() override;

    Result<std::size_t> read(std::span<std::uint8_t>, Duration timeout, Waker const* = nullptr) override;
    Result<> write(ByteView, Duration timeout) override;
    ShutdownHandle shutdown_handle() const override { return tcp_.shutdown_handle(); }
    Address peer() const override { return tcp_.peer(); }

private:
    struct Close {
        void operator()(ssl_st*) const;
    };

    TlsStream(TcpStream, ssl_st*);

    template <class Step>
    Result<> complete(Step, Duration timeout, Waker const* = nullptr);

    // Freeing `ssl_` sends close_notify over the socket, so `ssl_` must go before `tcp_`. Assignment follows this
    // order; the destructor resets `ssl_` explicitly.
    std::unique_ptr<ssl_st, Close> ssl_;
    TcpStream tcp_;
};

} // namespace net
