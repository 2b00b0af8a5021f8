#pragma once

#include "picture_decoder/reel.h"

#include <stop_token>

namespace picture_decoder {

/// Runs "ombrivantel-picture" to decode a PNG, JPEG, GIF or WebP file. Fails if that takes more than 256 MiB or 5 s of
/// processor time. Blocks until the picture is decoded or a stop is requested.
Result<Reel> decode_apart(ByteView file, Extent, std::stop_token = {});

} // namespace picture_decoder
