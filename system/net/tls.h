#pragma once

#include "system/net/certificates.h"
#include "system/net/tcp.h"

struct ssl_st;

namespace net {

/// TLS 1.2 or newer over TCP. One thread at a time; others use the shutdown handle or a waker.
class TlsStream final : public Stream {
public:
    /// Shakes hands as a client. The certificate must lead to a trusted root and name `host`, a name or an address.
    static Result<TlsStream> connect(TcpStream, std::string_view host, TrustRoots const&, Duration timeout);
    /// Shakes hands as a server.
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

    // The session says goodbye over the socket, so it must go first: in an assignment by this order, at the end by
    // the destructor.
    std::unique_ptr<ssl_st, Close> ssl_;
    TcpStream tcp_;
};

} // namespace net
