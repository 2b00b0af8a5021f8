#pragma once

#include "toolkit/internal/drawing/fonts.h"
#include "toolkit/internal/drawing/render_nodes.h"

#include <vector>

namespace toolkit {

/// A text with its style, cut into pieces that each have one look.
struct StyledText {
    StyledText(std::string_view, TextStyle const&, std::span<Run const>, size_t quote);

    std::string text;        ///< as long as the original, but valid UTF-8
    TextStyle style;         ///< its colour and alignment are chosen anew at each painting
    std::vector<Run> pieces; ///< in order, without overlaps
    bool quoted;             ///< its first letter decides whether it reads from left to right
    size_t mark;             ///< before this byte, its layout has a `direction_mark` that the text doesn't have
};

/// The lines that a styled text makes at one width. Positions count from the upper left corner of its box.
class TextBlock {
public:
    struct Hit {
        size_t nearest;   ///< character boundary
        size_t character; ///< the start of the nearest one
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
    /// Of the part of the range that is on its first line.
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
    mutable std::vector<Painting> paintings_; ///< the last few
};

} // namespace toolkit
