/*
 * Plays a GIF held in memory by painting its patches on one canvas and giving the whole canvas to
 * `take` after each. giflib fetches the bytes through read_bytes(), strictly in file order, so
 * find_patch() and paint_patch() must alternate: the first stops right before the pixels that the
 * second consumes. The control block and the image description read by find_patch() stay valid
 * until its next call, and the cleanup after a frame relies on both.
 */
#include "toolkit/internal/drawing/decode_frames.h"

#include <gif_lib.h>

#include <algorithm>

namespace toolkit {
namespace {

constexpr Duration delay_unit = 10ms;
constexpr GraphicsControlBlock no_control{.TransparentColor = NO_TRANSPARENT_COLOR};

/// One pass over the rows of a patch.
struct Pass {
    int first_row, step;
};
constexpr Pass plain_passes[] = {{0, 1}};
// With 10 rows, the file holds rows 0, 8, then 4, then 2, 6, then 1, 3, 5, 7, 9.
constexpr Pass interlaced_passes[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};

struct CloseGif {
    void operator()(GifFileType* gif) const { DGifCloseFile(gif, nullptr); }
};

int read_bytes(GifFileType* gif, GifByteType* target, int wanted)
{
    // The view given to DGifOpen(), shortened by each read to what is left. Returning fewer bytes
    // than wanted tells giflib that the data has ended.
    auto& rest = *static_cast<ByteView*>(gif->UserData);
    size_t const count = std::min(rest.size(), static_cast<size_t>(wanted));
    std::copy_n(rest.begin(), count, target);
    rest = rest.subspan(count);
    return static_cast<int>(count);
}

Result<void> check(int status)
{
    if (status != GIF_OK)
        return fail(damaged_picture);
    return {};
}

/// Plays a GIF, which is a sequence of patches, each painted over the result of the previous ones.
class GifPlayer {
public:
    GifPlayer(GifFileType& gif, Pixels canvas) : gif_(gif), frame_{std::move(canvas)} {}

    Result<void> play(FrameSink const& take)
    {
        // A file without a single patch is an error, while a missing patch later on just ends the
        // animation.
        bool wanted = TRY(find_patch());
        if (!wanted)
            return fail(damaged_picture);
        while (wanted) {
            // Saved before painting, and only for the mode that restores it, since it copies the
            // whole canvas.
            auto before = control_.DisposalMode == DISPOSE_PREVIOUS ? frame_.pixels : Pixels();
            TRY(paint_patch());
            frame_.shown_for = playable_delay(control_.DelayTime * delay_unit);
            wanted = TRY(take(frame_));

            if (control_.DisposalMode == DISPOSE_PREVIOUS)
                frame_.pixels = std::move(before);
            // Runs after `take` has seen the patch and before find_patch() replaces its position
            // and size.
            if (control_.DisposalMode == DISPOSE_BACKGROUND)
                erase_patch();
            // Many files lack the end marker, so an error here ends the animation.
            wanted = wanted && find_patch().value_or(false);
        }
        return {};
    }

private:
    /// Reads up to the pixels of the next patch. Returns false at the end of the file.
    Result<bool> find_patch()
    {
        // A control block applies to one patch. Without the reset, a patch that has none would
        // inherit the delay, transparency and disposal of the one before.
        control_ = no_control;
        GifRecordType record{};
        TRY(check(DGifGetRecordType(&gif_, &record)));
        while (record == EXTENSION_RECORD_TYPE) {
            TRY(read_extension());
            TRY(check(DGifGetRecordType(&gif_, &record)));
        }
        if (record != IMAGE_DESC_RECORD_TYPE)
            return false;
        TRY(check(DGifGetImageDesc(&gif_)));
        return true;
    }

    Result<void> read_extension()
    {
        int kind = 0;
        GifByteType* block = nullptr; // The first byte is the length.
        TRY(check(DGifGetExtension(&gif_, &kind, &block)));
        if (block && kind == GRAPHICS_EXT_FUNC_CODE)
            TRY(check(DGifExtensionToGCB(block[0], block + 1, &control_)));
        // The remaining blocks must be consumed, whatever the kind of extension, before the next
        // record can be read.
        while (block)
            TRY(check(DGifGetExtensionNext(&gif_, &block)));
        return {};
    }

    Result<void> paint_patch()
    {
        auto const& patch = gif_.Image;
        // A patch's own colours take precedence over those of the file.
        auto const* const colors = patch.ColorMap ? patch.ColorMap : gif_.SColorMap;
        // Rows are written without further bounds checks. On a canvas 100 wide, a patch at 60 may
        // be 40 wide but not 41.
        bool const fits = patch.Left + patch.Width <= gif_.SWidth && patch.Top + patch.Height <= gif_.SHeight;
        if (!colors || !fits || patch.Width <= 0 || patch.Height <= 0)
            return fail(damaged_picture);

        Bytes indices(static_cast<size_t>(patch.Width));
        for (auto const [first_row, step] : patch.Interlace ? std::span<Pass const>(interlaced_passes) : plain_passes) {
            for (int row = first_row; row < patch.Height; row += step) {
                TRY(check(DGifGetLine(&gif_, indices.data(), patch.Width)));
                paint_row(start_of(row), indices, *colors);
            }
        }
        return {};
    }

    void paint_row(uint8_t* target, ByteView indices, ColorMapObject const& colors) const
    {
        for (int const index : indices) {
            // Skipped pixels keep what earlier patches painted. An index beyond the colour table
            // is treated like a transparent one.
            if (index != control_.TransparentColor && index < colors.ColorCount) {
                auto const [red, green, blue] = colors.Colors[index];
                std::ranges::copy(std::array<uint8_t, 4>{red, green, blue, 0xff}, target);
            }
            target += 4;
        }
    }

    void erase_patch()
    {
        for (int row = 0; row < gif_.Image.Height; ++row)
            std::fill_n(start_of(row), gif_.Image.Width * 4, 0);
    }

    /// Where a row of the patch begins on the canvas.
    uint8_t* start_of(int row)
    {
        // On a canvas 10 wide, row 1 of a patch at left 2, top 3 begins at byte (4 * 10 + 2) * 4 =
        // 168.
        return frame_.pixels.rgba.data() + (ptrdiff_t{gif_.Image.Top + row} * gif_.SWidth + gif_.Image.Left) * 4;
    }

    GifFileType& gif_;
    PictureFrame frame_;
    GraphicsControlBlock control_ = no_control; ///< of the current patch
};

} // namespace

Result<void> decode_gif(ByteView file, size_t max_pixels, FrameSink const& take)
{
    // giflib keeps the address of `file`, which therefore has to outlive the playing below.
    std::unique_ptr<GifFileType, CloseGif> const gif(DGifOpen(&file, read_bytes, nullptr));
    if (!gif)
        return fail(damaged_picture);
    auto canvas = TRY(blank_canvas(gif->SWidth, gif->SHeight, max_pixels));
    return GifPlayer(*gif, std::move(canvas)).play(take);
}

} // namespace toolkit
