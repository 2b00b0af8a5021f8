/*
 * Hands the frames of a picture file to `take` one by one, until the file ends or `take` answers
 * that it wants no more. decode_frames() recognises GIF and WebP by their first bytes and leaves
 * other files to the PNG and JPEG decoder, whose picture becomes a single frame. For WebP, one
 * canvas-sized frame is refilled for each step of the animation.
 */
#include "toolkit/internal/drawing/decode_frames.h"

#include <webp/demux.h>

namespace toolkit {
namespace {

bool is_gif(std::string_view file)
{
    return file.starts_with("GIF87a") || file.starts_with("GIF89a");
}

bool is_webp(std::string_view file)
{
    // Bytes 4 to 7 hold a length and can't be compared. The size is tested before substr(), which
    // throws if it starts past the end.
    return file.starts_with("RIFF") && file.size() >= 12 && file.substr(8, 4) == "WEBP";
}

Result<void> decode_webp(ByteView file, size_t max_pixels, FrameSink const& take)
{
    int width = 0, height = 0;
    if (!WebPGetInfo(file.data(), file.size(), &width, &height))
        return fail(damaged_picture);
    // Applies the limit before the animation decoder is created, which allocates canvases of its
    // own.
    auto canvas = TRY(blank_canvas(width, height, max_pixels));
    PictureFrame frame{std::move(canvas)};

    WebPData const data{file.data(), file.size()};
    std::unique_ptr<WebPAnimDecoder, decltype(&WebPAnimDecoderDelete)> const decoder(WebPAnimDecoderNew(&data, nullptr),
                                                                                     WebPAnimDecoderDelete);
    WebPAnimInfo info{};
    // The copy below reads as many bytes as the frame holds, so both canvases must have the same
    // size.
    if (!WebPAnimDecoderGetInfo(decoder.get(), &info) ||
        size_t{info.canvas_width} * info.canvas_height * 4 != frame.pixels.rgba.size())
        return fail(damaged_picture);

    int start_ms = 0, end_ms = 0;
    bool wanted = true;
    do {
        uint8_t* rgba = nullptr;
        if (!WebPAnimDecoderGetNext(decoder.get(), &rgba, &end_ms))
            return fail(damaged_picture);
        std::copy_n(rgba, frame.pixels.rgba.size(), frame.pixels.rgba.begin());
        // The decoder tells when a frame ends: ends at 40 and 120 ms mean durations of 40 and 80
        // ms.
        frame.shown_for = playable_delay(end_ms * 1ms - std::exchange(start_ms, end_ms) * 1ms);
        wanted = TRY(take(frame));
    } while (wanted && WebPAnimDecoderHasMoreFrames(decoder.get()));
    return {};
}

} // namespace

Result<Pixels> blank_canvas(int width, int height, size_t max_pixels)
{
    if (width <= 0 || height <= 0)
        return fail(damaged_picture);
    size_t const count = static_cast<size_t>(width) * static_cast<size_t>(height);
    if (count > max_pixels)
        return fail(Error::Kind::TooLarge, "the picture has too many pixels");
    return Pixels{width, height, Bytes(count * 4)};
}

Result<void> decode_frames(ByteView file, size_t max_pixels, FrameSink const& take)
{
    if (is_gif(as_text(file)))
        return decode_gif(file, max_pixels, take);
    if (is_webp(as_text(file)))
        return decode_webp(file, max_pixels, take);
    auto still = TRY(decode_pixels(file, max_pixels));
    TRY(take({std::move(still)}));
    return {};
}

} // namespace toolkit
