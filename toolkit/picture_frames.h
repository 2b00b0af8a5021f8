#pragma once

#include "system/clock.h"
#include "toolkit/image.h"

#include <functional>

namespace toolkit {

/// The whole picture at one moment of an animation.
struct PictureFrame {
    Pixels pixels;
    Duration shown_for{}; ///< above zero if another frame follows
};

/// Receives a frame. Returns whether to decode the next frame too.
using FrameSink = std::function<Result<bool>(PictureFrame const&)>;

/// Decodes a PNG, JPEG, GIF or WebP file frame by frame: at least one, unless it fails. A frame may have up to
/// `max_pixels`, which is checked before memory is allocated. Any thread may call this.
Result<void> decode_frames(ByteView file, size_t max_pixels, FrameSink const&);

} // namespace toolkit
