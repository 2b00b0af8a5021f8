#pragma once
#include "core/error.h"
#include "core/games/sc2/native/rc4.h"
#include "system/net/stream.h"

#include <memory>

namespace sc2 {

/// The labels from which the keys of the two directions are derived, as seen from one end of the connection.
struct ProtectionLabels {
    Bytes inbound;
    Bytes outbound;

    ProtectionLabels for_other_end() const { return {outbound, inbound}; }
};

/// The byte level of a native connection, for either end: the buffer of received bytes, and the encryption of both
/// directions. Once protection is enabled, one thread may send while another one receives.
class NativeTransport {
public:
    /// Records have no length field. Only this limit ends the wait for a record whose count or size is corrupt.
    static constexpr std::size_t buffer_limit = 16 * 1024 * 1024;

    explicit NativeTransport(std::unique_ptr<net::Stream> stream) : stream_(std::move(stream)) {}

    CoreResult<> send(ByteView, Duration timeout);

    /// Appends the received bytes to `buffered()`. No data is lost if this fails.
    CoreResult<> receive(Duration timeout, net::Waker const* = nullptr);

    /// The received bytes, already decrypted. The view is valid until the next `receive`.
    ByteView buffered() const { return ByteView(inbound_).subspan(consumed_); }
    void consume(std::size_t byte_count) { consumed_ += byte_count; }

    /// Also decrypts the bytes that are already buffered, because the peer enabled its protection before sending them.
    CoreResult<> enable_protection(ByteView key_material, ProtectionLabels const&);

    net::Stream const& stream() const { return *stream_; }

private:
    std::unique_ptr<net::Stream> stream_;
    Bytes inbound_;
    std::size_t consumed_ = 0;
    std::unique_ptr<Rc4State> inbound_cipher_;
    std::unique_ptr<Rc4State> outbound_cipher_;
};

} // namespace sc2
