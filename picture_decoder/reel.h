#pragma once

#include "toolkit/picture_frames.h"

/// Pictures from strangers are decoded by a program of their own, where a decoder that spins, swells or crashes takes
/// nothing with it.
namespace picture_decoder {

/// The frames of a picture: one at least.
using Reel = std::vector<toolkit::PictureFrame>;

/// How much of a picture is wanted. A larger one is shrunk, and a longer one cut short.
struct Extent {
    int width = 0;
    int height = 0;
    std::size_t frames = 500;

    auto operator<=>(Extent const&) const = default;
};

/// Decodes in this process.
Result<Reel> decode_reel(ByteView file, Extent);

// The form in which a reel leaves the program.

/// No reel that `decode_reel` gives is longer.
std::size_t longest_written_reel();
Bytes write_reel(Reel const&);
/// Believes nothing, since the picture may have taken the program over.
Result<Reel> read_reel(ByteView, Extent);

} // namespace picture_decoder
