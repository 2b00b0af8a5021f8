/*
 * Converts pictures between plain RGBA bytes and Cairo's premultiplied words, and scales them or
 * removes their colour. `to_surface` and `to_pixels` are the two ends of the path, and `resample`
 * runs through both with `scaled` in between. Large surfaces live on mapped pages that Cairo gives
 * back through a callback when the surface is destroyed. Code that touches the words directly
 * flushes the surface before and, if it writes, marks it dirty afterwards.
 */
#include "toolkit/internal/drawing/surface.h"

#include <cmath>
#include <sys/mman.h>

namespace toolkit {
namespace {

constexpr size_t channels = 4;

// On the heap, a freed picture would leave a hole that is never returned to the system. So all but small pictures get
// memory pages of their own, which begin with their total size.
constexpr size_t least_on_own_pages = 16 << 10;
// The gap holds the size and keeps the pixels aligned to 64 bytes, because pages begin at
// multiples of a larger power of two.
constexpr size_t size_before_pixels = 64;
constexpr cairo_user_data_key_t pages_key{};

// Returns null on failure. Fresh anonymous pages are filled with zeros, so the picture starts out
// transparent.
uint8_t* take_pages(size_t size)
{
    void* const pages = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (pages == MAP_FAILED)
        return nullptr;
    *static_cast<size_t*>(pages) = size;
    return static_cast<uint8_t*>(pages);
}

// Cairo calls this with the pointer stored as user data, so the size has to be read back from the
// start of the pages.
void give_pages_back(void* pages)
{
    munmap(pages, *static_cast<size_t*>(pages));
}

/// The pixels, each premultiplied and with alpha, red, green and blue from the highest byte down.
std::span<uint32_t> words_of(cairo_surface_t* surface)
{
    cairo_surface_flush(surface);
    auto const count = static_cast<size_t>(cairo_image_surface_get_width(surface)) *
                       static_cast<size_t>(cairo_image_surface_get_height(surface));
    // The rows are taken as one run without gaps. That holds for surfaces with 4 bytes per pixel
    // and rows of their own, but not for a result of `view_of`, whose stride belongs to the larger
    // picture.
    return {reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface)), count};
}

Surface stretched(cairo_surface_t* source, int width, int height)
{
    Surface target(cairo_image_surface_create(cairo_image_surface_get_format(source), width, height));
    Cairo const cairo(cairo_create(target.get()));
    // The scale must be set before the source, because Cairo fixes the position of a source by the
    // transformation in force when it is set.
    cairo_scale(cairo.get(), width / static_cast<double>(size_of(source).w),
                height / static_cast<double>(size_of(source).h));
    cairo_set_source_surface(cairo.get(), source, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(cairo.get()), CAIRO_FILTER_BILINEAR);
    // Beyond the edge the outermost pixels are repeated. Otherwise the filter would mix
    // transparency into the border.
    cairo_pattern_set_extend(cairo_get_source(cairo.get()), CAIRO_EXTEND_PAD);
    cairo_set_operator(cairo.get(), CAIRO_OPERATOR_SOURCE);
    cairo_paint(cairo.get());
    return target;
}

/// Returns a part of `whole` as a surface that shares its pixels.
Surface view_of(cairo_surface_t* whole, Rect part)
{
    auto const limited = [](float value, float least, float most) {
        return static_cast<int>(std::clamp(std::round(value), least, most));
    };
    Size const size = size_of(whole);
    // The part is rounded to whole pixels and keeps at least one each way. In a picture 100 wide,
    // a part from 99.8 to 104.8 becomes the pixels from 99 to 100. The picture itself must not be
    // empty.
    int const left = limited(part.x, 0, size.w - 1), top = limited(part.y, 0, size.h - 1);
    int const right = limited(part.right(), static_cast<float>(left + 1), size.w);
    int const bottom = limited(part.bottom(), static_cast<float>(top + 1), size.h);
    int const stride = cairo_image_surface_get_stride(whole);
    uint8_t* first = cairo_image_surface_get_data(whole) + ptrdiff_t{top} * stride + left * channels;
    auto const format = cairo_image_surface_get_format(whole);
    // The view doesn't own the pixels, so `whole` must outlive it.
    return Surface(cairo_image_surface_create_for_data(first, format, right - left, bottom - top, stride));
}

} // namespace

Surface blank_surface(int width, int height)
{
    // A picture of 64 by 64 needs 16448 bytes and gets its own pages, while one of 63 by 64 needs
    // 16192 and is left to Cairo.
    size_t const size = size_before_pixels + static_cast<size_t>(width) * static_cast<size_t>(height) * channels;
    if (auto* const pages = size < least_on_own_pages ? nullptr : take_pages(size)) {
        Surface surface(cairo_image_surface_create_for_data(pages + size_before_pixels, CAIRO_FORMAT_ARGB32, width,
                                                            height, width * int{channels}));
        // From here on the surface owns the pages. If Cairo refuses, they are still ours and must
        // be given back by hand.
        if (cairo_surface_set_user_data(surface.get(), &pages_key, pages, give_pages_back) == CAIRO_STATUS_SUCCESS)
            return surface;
        give_pages_back(pages);
    }
    // If this fails too, the surface is not null but carries the error in its status, which
    // `to_surface` checks.
    return Surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
}

Size size_of(cairo_surface_t* surface)
{
    return {static_cast<float>(cairo_image_surface_get_width(surface)),
            static_cast<float>(cairo_image_surface_get_height(surface))};
}

Result<Surface> to_surface(Pixels const& pixels)
{
    // The signs are tested first, because a negative number would become huge in the casts. The
    // loop below relies on four bytes for each pixel.
    if (pixels.width <= 0 || pixels.height <= 0 ||
        pixels.rgba.size() != static_cast<size_t>(pixels.width) * static_cast<size_t>(pixels.height) * channels)
        return fail("the pixels do not fill the picture's size");
    Surface surface = blank_surface(pixels.width, pixels.height);
    if (cairo_surface_status(surface.get()) != CAIRO_STATUS_SUCCESS)
        return fail(Error::Kind::TooLarge, "the picture is too large");

    auto const words = words_of(surface.get());
    uint8_t const* in = pixels.rgba.data();
    for (uint32_t *out = words.data(), *end = out + words.size(); out != end; ++out, in += channels) {
        uint32_t const alpha = in[3];
        // Opaque pixels need no multiplication. For the others, adding 127 rounds to the nearest
        // value: red 200 at alpha 128 is stored as 100.
        if (alpha == 255)
            *out = alpha << 24 | in[0] << 16 | in[1] << 8 | in[2];
        else
            *out = alpha << 24 | (in[0] * alpha + 127) / 255 << 16 | (in[1] * alpha + 127) / 255 << 8 |
                   (in[2] * alpha + 127) / 255;
    }
    cairo_surface_mark_dirty(surface.get());
    return surface;
}

Pixels to_pixels(cairo_surface_t* surface)
{
    auto const words = words_of(surface);
    Pixels pixels{cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface),
                  Bytes(words.size() * channels)};
    uint8_t* out = pixels.rgba.data();
    for (uint32_t const word : words) {
        uint32_t const alpha = word >> 24;
        // Visits red, green and blue in turn. Rounding loses a little, so the red 200 that was
        // stored as 100 at alpha 128 comes back as 199. Alpha 0 would divide by zero and has no
        // colour left anyway.
        for (int shift = 16; shift >= 0; shift -= 8)
            *out++ = static_cast<uint8_t>(alpha ? ((word >> shift & 0xff) * 255 + alpha / 2) / alpha : 0);
        *out++ = static_cast<uint8_t>(alpha);
    }
    return pixels;
}

Surface scaled(cairo_surface_t* whole, Rect part, int width, int height)
{
    // The bilinear filter is fast but looks at two pixels only, so a picture shrinks by half at most in one step.
    auto const step = [](float from, int to) { return std::max(static_cast<int>(from + 1) / 2, to); };
    Surface surface = view_of(whole, part);
    // The body runs at least once, even if the size already fits, so the result has pixels of its
    // own instead of a view into `whole`.
    do {
        Size const size = size_of(surface.get());
        surface = stretched(surface.get(), step(size.w, width), step(size.h, height));
    } while (size_of(surface.get()).w > static_cast<float>(width) ||
             size_of(surface.get()).h > static_cast<float>(height));
    return surface;
}

void drain_color(cairo_surface_t* surface)
{
    for (uint32_t& word : words_of(surface)) {
        // The weights of Rec. 709, in 256ths.
        uint32_t const luma = ((word >> 16 & 0xff) * 54 + (word >> 8 & 0xff) * 183 + (word & 0xff) * 19) >> 8;
        // The multiplication copies the grey value into all three colour bytes. The weights add up
        // to 256, so grey can't exceed the strongest channel, and a premultiplied pixel stays
        // within its alpha.
        word = (word & 0xff000000) | luma * 0x010101;
    }
    cairo_surface_mark_dirty(surface);
}

Result<Pixels> resample(Pixels const& pixels, int width, int height)
{
    Surface const source = TRY(to_surface(pixels));
    // At this limit a result takes 1 GiB.
    constexpr int longest_side = 16384;
    if (std::min(width, height) <= 0 || std::max(width, height) > longest_side)
        return fail("a picture cannot have this size");
    Size const size = size_of(source.get());
    return to_pixels(scaled(source.get(), {0, 0, size.w, size.h}, width, height).get());
}

} // namespace toolkit
