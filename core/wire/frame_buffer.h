#pragma once
#include "core/wire/frames.h"
#include "system/net/stream.h"
#include "system/secret.h"

namespace wire {

/// What has arrived on a connection and is not yet taken as frames. It grows with the bytes that come, never with
/// the length that a peer announces.
class FrameBuffer {
public:
    /// `early` came in with the upgrade.
    explicit FrameBuffer(ByteView early = {});

    /// Nothing until more has been read. The payload lasts until then.
    CoreResult<std::optional<frames::DecodedFrame>> take_frame();

    /// Reads once.
    Result<> fill_from(net::Stream&, Duration timeout, net::Waker const* = nullptr);

    bool empty() const { return begin_ == end_; }

private:
    SecretBuffer bytes_;
    std::size_t begin_ = 0;
    std::size_t end_ = 0;
};

} // namespace wire
