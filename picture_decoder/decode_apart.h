#pragma once

#include "picture_decoder/reel.h"

#include <stop_token>

namespace picture_decoder {

/// Has "ombrivantel-picture", beside this program, decode a PNG, JPEG, GIF or WebP file. That takes at most 256 MiB and
/// 5 s of processor time, or fails. Blocks, but not beyond a request to stop.
Result<Reel> decode_apart(ByteView file, Extent, std::stop_token = {});

} // namespace picture_decoder
