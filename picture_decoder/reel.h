#pragma once

#include "toolkit/picture_frames.h"

/// Decodes untrusted pictures in a separate process, so that no picture can hang or crash the client, take too much
/// memory or read the user's files.
namespace picture_decoder {

/// The frames of a picture, at least one.
using Reel = std::vector<toolkit::PictureFrame>;

/// The largest size and number of frames to return. A larger picture is scaled down, a longer one is cut.
struct Extent {
    int width = 0;
    int height = 0;
    std::size_t frames = 500;

    auto operator<=>(Extent const&) const = default;
};

/// Decodes in this process.
Result<Reel> decode_reel(ByteView file, Extent);

// The format in which the decoder process passes frames to the client.

/// The largest size in bytes of any reel that `decode_reel` returns, in this format.
std::size_t longest_written_reel();
Bytes write_reel(Reel const&);
/// Checks every value, since a malicious picture may have taken control of the decoder process.
Result<Reel> read_reel(ByteView, Extent);

} // namespace picture_decoder
