#pragma once

#include "system/bytes.h"
#include "system/result.h"
#include "toolkit/element.h"

#include <optional>
#include <vector>

namespace toolkit {

class Picture;

/// Rows of red, green, blue and alpha bytes, not premultiplied.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;
};

/// A picture or a part of it; cheap to copy and to keep. An image that is missing or still being decoded draws nothing.
struct Image {
    std::shared_ptr<Picture> picture;
    Rect part; ///< in the picture's pixels; empty for the whole picture

    explicit operator bool() const { return picture != nullptr; }
    /// A cell of an atlas.
    Image cell(Rect pixels) const { return {picture, pixels}; }
    /// None until the picture is decoded. Starts decoding if necessary; windows are redrawn when decoding ends.
    std::optional<Size> size() const;
    bool failed() const;
    bool operator==(Image const&) const = default;
};

/// A PNG or JPEG file below the resources folder, decoded off the UI thread when it is first drawn.
Image asset(std::string_view path);
Image picture(Pixels const&);
/// A PNG or JPEG file held in memory, decoded like an asset. Decoding fails if the file has more than `max_pixels`.
Image picture_file(Bytes file, size_t max_pixels = 4096 * 4096);

enum class Fit : uint8_t { Stretch, Contain, Cover };
enum class Tone : uint8_t { Color, Grey };

/// An element that shows an image. Without a size, it takes the image's size, limited by its maximum; if only one side
/// is given, the other keeps the proportion. `radius` rounds the image.
Element image(Image, Fit = Fit::Stretch, Tone = Tone::Color);
/// Stretches the middle of the image and keeps its `borders` as they are, pixel for pixel.
Element nine_patch(Image, Edges borders);

// Any thread may call `read_asset`, `decode_pixels` and `resample`.

/// Refuses a path that leads out of the resources folder.
Result<Bytes> read_asset(std::string_view path);
Result<Pixels> decode_pixels(ByteView file, size_t max_pixels = 4096 * 4096);
/// Scales with a linear filter that takes every source pixel into account.
Result<Pixels> resample(Pixels const&, int width, int height);

/// By default the resources folder is `resources` beside the program.
void set_resources_folder(std::string path);

} // namespace toolkit
