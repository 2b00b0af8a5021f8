#pragma once
#include "core/wire/frames.h"
#include "system/net/stream.h"
#include "system/secret.h"

namespace wire {

/// Received bytes that have not been taken as frames. The buffer grows with the bytes that arrive, never with the
/// length that a peer announces.
class FrameBuffer {
public:
    /// `early` are the bytes that came with the upgrade's response.
    explicit FrameBuffer(ByteView early = {});

    /// Returns nothing until a whole frame has arrived. `fill_from` invalidates the payload.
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
