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

/// Looks a family up by the name that the designs use. Do it once, in a constant of the file.
Family family(std::string_view name);

/// Loads the faces in the resources folder; the first text does so otherwise. Missing files are skipped; files that
/// are no fonts are named in the error, and the others are loaded all the same.
Result<void> load_fonts();

struct TextStyle {
    Family family;
    float size = 16;
    float line_height = 0; ///< 0: in proportion to the size
    int weight = 400;
    Color color = rgb(0xffffff);
    bool italic = false, underline = false, nowrap = false;
    int ellipsis = 0; ///< after so many lines it is cut with "…"; 0: never
    Align align = Align::Start;

    /// The height of one line in pixels.
    float line() const;
};

/// Restyles the bytes from `begin` to `end`. Runs may overlap: a later one changes only what it names.
struct Run {
    size_t begin = 0, end = 0;
    Color color, background;
    std::optional<Family> family;
    int weight = 0;
    bool italic = false, underline = false, strike = false;
    Color line_color;             ///< of underline and strike, if not that of the text
    std::optional<Cursor> cursor; ///< over these characters
};

/// Text that wraps at its box. Bytes that are not UTF-8 are drawn as question marks. It reads from left to right,
/// whatever a name in it is written in; what somebody has said, from byte `quote` on, goes by its own first letter.
Element text(std::string_view, Items<Run> = {}, size_t quote = std::string_view::npos);

/// One line of text, measured and ready for `Painter::line`. It goes by its own first letter. Offsets are bytes.
class ShapedLine {
public:
    struct Glyph {
        size_t index;
        float x;
    };

    virtual ~ShapedLine() = default;
    virtual float width() const = 0;
    virtual float height() const = 0;
    /// From left to right.
    virtual std::span<Glyph const> glyphs() const = 0;
    /// Where a caret before this byte stands; the width for the end of the text and beyond.
    virtual float x_at(size_t index) const = 0;
    /// The character boundary nearest to `x`.
    virtual size_t index_at(float x) const = 0;
    /// The character that `x` lies on: the first one left of the line, none right of it.
    virtual std::optional<size_t> index_under(float x) const = 0;
};

/// Cached from frame to frame; the result may be kept for longer.
std::shared_ptr<ShapedLine const> shape_line(std::string_view, TextStyle const&, Items<Run> = {});

} // namespace toolkit
