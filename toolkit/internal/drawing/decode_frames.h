#pragma once

#include "toolkit/picture_frames.h"

namespace toolkit {

Result<void> decode_gif(ByteView file, size_t max_pixels, FrameSink const&);

/// A transparent picture, if its size is within the limit.
Result<Pixels> blank_canvas(int width, int height, size_t max_pixels);

/// Replaces delays of up to 10 ms by 100 ms, as browsers do.
constexpr Duration playable_delay(Duration asked)
{
    return asked > 10ms ? asked : 100ms;
}

inline constexpr char const* damaged_picture = "the picture is damaged";

} // namespace toolkit
