#pragma once

#include "toolkit/internal/drawing/fonts.h"
#include "toolkit/internal/drawing/render_nodes.h"

#include <vector>

namespace toolkit {

/// A text with its style, cut into pieces that each have one look.
struct StyledText {
    StyledText(std::string_view, TextStyle const&, std::span<Run const>, size_t quote);

    std::string text;        ///< as long as the original, but valid UTF-8
    TextStyle style;         ///< its colour and alignment are unused: each painting has its own
    std::vector<Run> pieces; ///< in order, without overlaps
    bool quoted;             ///< the whole text is a quoted message, whose first letter decides the direction
    size_t mark;             ///< the layout has an extra `direction_mark` before this byte
};

/// A styled text, broken into lines for one width. Positions are relative to the upper left corner of the box.
class TextBlock {
public:
    struct Hit {
        size_t nearest;   ///< character boundary
        size_t character; ///< the start of the nearest character
        bool exact;
    };

    /// Without a width, only line feeds break the text.
    TextBlock(std::shared_ptr<StyledText const>, std::optional<float> width);

    float width() const { return width_; }
    float height() const { return static_cast<float>(lines_.size()) * line_height_; }
    float baseline() const { return baseline_; }

    /// The box that the lines are aligned in.
    struct Box {
        float width = 0;
        Align align = Align::Start;
        bool operator==(Box const&) const = default;
    };

    Hit hit(Point, Box) const;
    /// The bounds of a range of bytes, up to the end of its first line.
    Rect bounds_of(size_t begin, size_t end, Box) const;
    std::vector<ShapedLine::Glyph> glyphs() const;
    RenderNode paint(Color, Box, Point corner) const;

private:
    struct Line {
        PangoLayoutLine* pango;
        float width;

        float left(Box) const;
    };

    struct Painting {
        Color color;
        Box box;
        render::Movable node;
    };

    void paint_line(Line const&, Point corner, Color, std::vector<RenderNode>& behind,
                    std::vector<RenderNode>& ink) const;
    RenderNode within_lines(RenderNode ink) const;

    std::shared_ptr<StyledText const> styled_;
    GRef<PangoLayout> layout_;
    std::vector<Line> lines_;
    float width_ = 0, line_height_, baseline_;
    mutable std::vector<Painting> paintings_; ///< for the last few colours and boxes
};

} // namespace toolkit
