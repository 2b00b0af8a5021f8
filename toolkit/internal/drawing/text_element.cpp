/*
 * Turns a string and its styled runs into an element that measures, draws and hit-tests its own
 * text. `text` copies the words and runs into the frame's memory, and the content holds views of
 * those copies. Shaping waits for the first measurement; `place` then fixes the box and the
 * wrapped block. Painting, hit tests and `text_bounds` read that block, so `place` must come
 * before them.
 */
#include "toolkit/internal/drawing/render_list.h"
#include "toolkit/internal/drawing/shaped_text.h"
#include "toolkit/internal/scene/arena.h"

#include <cmath>

namespace toolkit {
namespace {

class TextContent final : public Content {
public:
    TextContent(std::string_view text, std::span<Run const> runs, size_t quote)
        : text_(text), runs_(runs), quote_(quote)
    {}

    float widest(Node& node) override { return shaped(node).unwrapped().width(); }
    float narrowest(Node& node) override { return shaped(node).narrowest(); }
    float height(Node& node, float width) override { return shaped(node).within(width)->height(); }
    std::optional<float> baseline(Node& node) override { return shaped(node).unwrapped().baseline(); }

    void place(Node& node) override
    {
        // Wrapping gets the width inside the node's surround: a frame 80 wide with 5 of padding on
        // each side leaves 70.
        box_ = {node.frame.w - node.surround().across(), node.style.align};
        block_ = shaped(node).within(box_.width);
    }

    void paint(Node& node, RenderList& list) override
    {
        list.add(block_->paint(list.text_color(), box_, corner(node)));
    }

    void locate(Node const& node, Event& event) const override
    {
        auto const found = hit(node, event.position());
        event.text_index = found.nearest;
        event.char_index = found.character;
        event.on_text = found.exact;
    }

    std::optional<Cursor> cursor_at(Node const& node, Point point) const override
    {
        auto const found = hit(node, point);
        // A run covers `begin` up to but not including `end`, and the first run with a cursor wins
        // where runs overlap.
        for (Run const& run : runs_)
            if (found.exact && run.cursor && run.begin <= found.character && found.character < run.end)
                return run.cursor;
        return {};
    }

    Rect text_bounds(Node const& node, size_t begin, size_t end) const override
    {
        Rect const within = block_->bounds_of(begin, end, box_);
        return {corner(node).x + within.x, corner(node).y + within.y, within.w, within.h};
    }

    std::string describe() const override { return "text"; }

private:
    // Rounds to whole pixels. Painting, hit tests and `text_bounds` start from this same corner,
    // so they agree on where a letter is.
    static Point corner(Node const& node)
    {
        Rect const bounds = node.content_bounds();
        return {std::round(bounds.x), std::round(bounds.y)};
    }

    ShapedText& shaped(Node const& node)
    {
        // Shapes once and reuses the result, so the style has to be final before the first
        // measurement.
        if (!shaped_)
            shaped_ = shape(text_, node.style, runs_, quote_);
        return *shaped_;
    }

    TextBlock::Hit hit(Node const& node, Point point) const
    {
        return block_->hit({point.x - corner(node).x, point.y - corner(node).y}, box_);
    }

    std::string_view text_;
    std::span<Run const> runs_;
    size_t quote_;
    std::shared_ptr<ShapedText> shaped_;
    std::shared_ptr<TextBlock const> block_;
    TextBlock::Box box_;
};

} // namespace

Element text(std::string_view words, Items<Run> runs, size_t quote)
{
    words = frame_copy(words);
    Element const element = element_with(*frame_new<TextContent>(words, frame_copy<Run>(runs), quote));
    element.node()->text = words;
    if (std::ranges::any_of(runs, [](Run const& run) { return run.cursor.has_value(); }))
        element.node()->behave();
    return element;
}

} // namespace toolkit
