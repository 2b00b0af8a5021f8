/*
 * Turns the bytes of a PNG or JPEG file into pixels of four bytes each. decode_pixels() picks the
 * decoder by the first bytes and feeds it the whole file at once; during that write, check_size()
 * compares the size in the header with the limit. The outcome is judged after the loader is
 * closed, and pixels_of() then copies the picture out.
 */
#include "toolkit/image.h"
#include "toolkit/internal/drawing/owned.h"

#include <cstring>

namespace toolkit {
namespace {

/// The files are untrusted, so only these two decoders are used and none of the others that the system has.
char const* format_of(ByteView file)
{
    if (as_text(file).starts_with("\x89PNG\r\n\x1a\n"))
        return "png";
    return as_text(file).starts_with("\xff\xd8\xff") ? "jpeg" : nullptr;
}

struct PixelLimit {
    size_t most;
    bool exceeded = false;
};

/// Called once the header is read, before memory for pixels is allocated. A size of 0 stops the decoder.
void check_size(GdkPixbufLoader* loader, int width, int height, PixelLimit* limit)
{
    // Widened before multiplying, as 65536 * 65536 would overflow an int. A picture of exactly
    // `most` pixels passes.
    limit->exceeded = static_cast<size_t>(width) * static_cast<size_t>(height) > limit->most;
    if (limit->exceeded)
        gdk_pixbuf_loader_set_size(loader, 0, 0);
}

Pixels pixels_of(GdkPixbuf* decoded)
{
    Pixels pixels{gdk_pixbuf_get_width(decoded), gdk_pixbuf_get_height(decoded)};
    pixels.rgba.resize(static_cast<size_t>(pixels.width) * static_cast<size_t>(pixels.height) * 4);
    int const channels = gdk_pixbuf_get_n_channels(decoded);
    uint8_t const* row = gdk_pixbuf_read_pixels(decoded);
    uint8_t* out = pixels.rgba.data();
    // Rows can be padded: 3 pixels of 3 channels fill 9 bytes, but the next row may start at 12.
    // `out` has no such gaps.
    for (int y = 0; y < pixels.height; ++y, row += gdk_pixbuf_get_rowstride(decoded)) {
        for (uint8_t const* in = row, *end = row + pixels.width * channels; in != end; in += channels, out += 4) {
            std::memcpy(out, in, 3);
            out[3] = channels == 4 ? in[3] : 255;
        }
    }
    return pixels;
}

} // namespace

Result<Pixels> decode_pixels(ByteView file, size_t max_pixels)
{
    char const* format = format_of(file);
    if (!format)
        return fail("the picture is neither a PNG nor a JPEG file");
    GRef<GdkPixbufLoader> const loader(gdk_pixbuf_loader_new_with_type(format, nullptr));
    if (!loader)
        return fail(std::string("the system has no decoder for ") + format);

    PixelLimit limit{max_pixels};
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(check_size), &limit);
    bool const written = gdk_pixbuf_loader_write(loader.get(), file.data(), file.size(), nullptr);
    // A loader must be closed before its last reference goes, even after a failed write.
    bool const closed = gdk_pixbuf_loader_close(loader.get(), nullptr);
    // Tested first, or a picture stopped for its size could be reported as damaged.
    if (limit.exceeded)
        return fail(Error::Kind::TooLarge, "the picture has too many pixels");
    GdkPixbuf* decoded = gdk_pixbuf_loader_get_pixbuf(loader.get());
    if (!written || !closed || !decoded)
        return fail("the picture is damaged");
    return pixels_of(decoded);
}

} // namespace toolkit
