#pragma once

#include "system/result.h"
#include "toolkit/element.h"

#include <optional>

namespace toolkit {

/// A font family. The default is the face of running text.
struct Family {
    uint16_t index = 0;
    bool operator==(Family const&) const = default;
};

/// Looks up a family by its name in the designs. Call it once, in the initialiser of a constant.
Family family(std::string_view name);

/// Loads the fonts of the resources folder, which the first text does otherwise. Missing files are skipped. The error
/// names files that aren't fonts; the others are loaded all the same.
Result<void> load_fonts();

struct TextStyle {
    Family family;
    float size = 16;
    float line_height = 0; ///< 0: in proportion to the size
    int weight = 400;
    Color color = rgb(0xffffff);
    bool italic = false, underline = false, nowrap = false;
    int ellipsis = 0; ///< the text is cut after this many lines with "…"; 0: never
    Align align = Align::Start;

    /// The height of one line in pixels.
    float line() const;
};

/// Restyles the bytes from `begin` to `end`. Runs may overlap: a later run changes only what it sets.
struct Run {
    size_t begin = 0, end = 0;
    Color color, background;
    std::optional<Family> family;
    int weight = 0;
    bool italic = false, underline = false, strike = false;
    Color line_color;             ///< of underline and strike; by default the text's colour
    std::optional<Cursor> cursor; ///< over these characters
};

/// Text that wraps at its box. Bytes that are not UTF-8 are drawn as question marks. The text runs from left to right,
/// even if it begins with a right-to-left name. From byte `quote` on, a quoted message takes the direction of its first
/// letter.
Element text(std::string_view, Items<Run> = {}, size_t quote = std::string_view::npos);

/// One line of text, measured and ready for `Painter::line`. Its first letter decides its direction. Offsets are bytes.
class ShapedLine {
public:
    struct Glyph {
        size_t index;
        float x;
    };

    virtual ~ShapedLine() = default;
    virtual float width() const = 0;
    virtual float height() const = 0;
    /// The glyphs from left to right.
    virtual std::span<Glyph const> glyphs() const = 0;
    /// The position of a caret before this byte. At the end of the text and beyond, the width of the line.
    virtual float x_at(size_t index) const = 0;
    /// The character boundary nearest to `x`.
    virtual size_t index_at(float x) const = 0;
    /// The character at `x`: the first character if `x` is left of the line, none if it is right of the line.
    virtual std::optional<size_t> index_under(float x) const = 0;
};

/// Shapes a text, or returns it from the cache of recent frames. The result may be kept for longer.
std::shared_ptr<ShapedLine const> shape_line(std::string_view, TextStyle const&, Items<Run> = {});

} // namespace toolkit
