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

/// Answers whether it wants the next frame too.
using FrameSink = std::function<Result<bool>(PictureFrame const&)>;

/// Hands over the frames of a PNG, JPEG, GIF or WebP file one by one: at least one, unless it fails. A frame may have
/// `max_pixels`, which is checked before memory is taken for it. Any thread may call this.
Result<void> decode_frames(ByteView file, size_t max_pixels, FrameSink const&);

} // namespace toolkit
