#include "picture_decoder/reel.h"

#include <algorithm>
#include <cmath>

namespace picture_decoder {

using namespace toolkit;

namespace {

constexpr size_t most_frame_pixels = 4096 * 4096;
// Limits for all frames together. The first bounds the decoding time, the second the memory that the picture keeps.
constexpr size_t most_decoded_pixels = 4 * most_frame_pixels;
constexpr size_t most_kept_pixels = 8'000'000;

/// Each frame starts with its width, height and duration in milliseconds.
constexpr size_t frame_head_size = 3 * sizeof(uint32_t);

size_t area_of(Pixels const& pixels)
{
    return static_cast<size_t>(pixels.width) * static_cast<size_t>(pixels.height);
}

Result<Pixels> shrunk_to_fit(Pixels const& pixels, Extent extent)
{
    double const scale = std::min(1.0 * extent.width / pixels.width, 1.0 * extent.height / pixels.height);
    if (scale >= 1)
        return pixels;
    auto const scaled = [scale](int length) { return std::max(1, static_cast<int>(std::lround(length * scale))); };
    return resample(pixels, scaled(pixels.width), scaled(pixels.height));
}

uint32_t take_number(ByteView& bytes)
{
    auto const number = read_little_endian<uint32_t>(bytes.first(sizeof(uint32_t)));
    bytes = bytes.subspan(sizeof number);
    return number;
}

} // namespace

Result<Reel> decode_reel(ByteView file, Extent extent)
{
    Reel reel;
    TRY(decode_frames(file, most_frame_pixels, [&](PictureFrame const& frame) -> Result<bool> {
        auto shrunk = TRY(shrunk_to_fit(frame.pixels, extent));
        auto const room_for =
            std::min({extent.frames, most_decoded_pixels / area_of(frame.pixels), most_kept_pixels / area_of(shrunk)});
        reel.push_back({std::move(shrunk), frame.shown_for});
        return reel.size() < room_for;
    }));
    return reel;
}

size_t longest_written_reel()
{
    return 4 * most_kept_pixels + Extent().frames * frame_head_size;
}

Bytes write_reel(Reel const& reel)
{
    Bytes bytes;
    for (auto const& [pixels, shown_for] : reel) {
        for (int64_t const number : {int64_t{pixels.width}, int64_t{pixels.height}, shown_for / 1ms})
            append_little_endian(bytes, static_cast<uint32_t>(number));
        append(bytes, pixels.rgba);
    }
    return bytes;
}

Result<Reel> read_reel(ByteView bytes, Extent extent)
{
    Reel reel;
    while (bytes.size() >= frame_head_size && reel.size() < extent.frames) {
        Pixels pixels{static_cast<int>(take_number(bytes)), static_cast<int>(take_number(bytes))};
        Duration const shown_for = std::max(take_number(bytes), 1u) * 1ms;
        bool const fits = pixels.width > 0 && pixels.width <= extent.width && pixels.height > 0 &&
                          pixels.height <= extent.height && 4 * area_of(pixels) <= bytes.size();
        if (!fits)
            return fail("the picture's decoder gave a frame of the wrong size");
        pixels.rgba = to_bytes(bytes.first(4 * area_of(pixels)));
        bytes = bytes.subspan(pixels.rgba.size());
        reel.push_back({std::move(pixels), shown_for});
    }
    if (reel.empty() || !bytes.empty())
        return fail("the picture's decoder gave no whole frames");
    return reel;
}

} // namespace picture_decoder
