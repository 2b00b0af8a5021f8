#pragma once
#include "core/error.h"
#include "core/games/sc2/native/rc4.h"
#include "system/net/stream.h"

#include <memory>

namespace sc2 {

/// What the keys of the two directions are derived with, as seen from one end of the connection.
struct ProtectionLabels {
    Bytes inbound;
    Bytes outbound;

    ProtectionLabels for_other_end() const { return {outbound, inbound}; }
};

/// The bytes of a native connection, at either end: what has arrived and is not yet a record, and the protection of
/// both directions. Once that is on, one thread may send while another receives.
class NativeTransport {
public:
    /// Records carry no length, so only this ends the wait for one whose count or size is corrupt.
    static constexpr std::size_t buffer_limit = 16 * 1024 * 1024;

    explicit NativeTransport(std::unique_ptr<net::Stream> stream) : stream_(std::move(stream)) {}

    CoreResult<> send(ByteView, Duration timeout);

    /// Adds to `buffered()`. A failure loses nothing.
    CoreResult<> receive(Duration timeout, net::Waker const* = nullptr);

    /// Already decrypted. The view holds until the next `receive`.
    ByteView buffered() const { return ByteView(inbound_).subspan(consumed_); }
    void consume(std::size_t byte_count) { consumed_ += byte_count; }

    /// What is buffered came from a peer that had already switched, and is decrypted too.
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
