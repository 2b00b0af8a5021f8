#include "toolkit/canvas.h"
#include "ui/foundation/text_input.h"
#include "ui/foundation/text_selection.h"

#include <cmath>

namespace ui {

using namespace toolkit;

namespace {

/// The least distance between the caret and the right edge.
constexpr float caret_margin = 2;

/// Returns `scroll` with the smallest change that brings the caret into view.
float scroll_following_caret(float scroll, float caret_x, float line_width, float box_width)
{
    float const room = std::max(box_width, 1.0f) - caret_margin;
    scroll = std::min(scroll, std::max(line_width - room, 0.0f));
    if (caret_x < scroll)
        return caret_x;
    return std::max(scroll, std::min(caret_x - room, caret_x));
}

std::vector<Run> styled_runs(TextInputState const& state, std::vector<TextHighlight> const& highlights, Color ink)
{
    std::vector<Run> runs;
    if (state.marked_range) {
        auto const [start, end] = floor_boundaries(state.text, *state.marked_range);
        runs.push_back({.begin = start, .end = end, .underline = true, .line_color = ink});
    }
    for (auto const& highlight : highlights) {
        auto const [start, end] = floor_boundaries(state.text, {highlight.start, highlight.end});
        if (start < end)
            runs.push_back({.begin = start, .end = end, .color = highlight.color, .background = highlight.background});
    }
    // The selection is drawn as a run, since in a line with right-to-left words it can have gaps.
    if (auto const selected = state.selected_range; !selected.empty())
        runs.push_back({.begin = selected.start, .end = selected.end, .background = text_selection_color});
    return runs;
}

} // namespace

/// The text or the placeholder, with the selection under it and the caret over it.
class TextInputView::Line : public Custom {
public:
    explicit Line(std::shared_ptr<TextInputView> input) : input_(std::move(input)) {}

    Size measure(float, TextStyle const& style) override { return {0, style.line()}; }

    void prepare(Rect bounds, TextStyle const& style) override
    {
        auto line = shape(style);
        float const previous = input_->painted_ ? input_->painted_->scroll_offset : 0;
        float const scroll =
            scroll_following_caret(previous, line->x_at(input_->state.caret()), line->width(), bounds.w);
        input_->painted_ = Painted{std::move(line), bounds, scroll};
        if (input_->focused_)
            set_input(input_->focus_handle_, input_->input_method());
    }

    void paint(Painter& painter, Rect bounds) override
    {
        auto const& painted = *input_->painted_;
        auto const selected = input_->state.selected_range;
        auto const place = painted.bounds_of(selected);
        painter.line(*painted.line, {painted.left(), bounds.y});
        if (selected.empty() && input_->caret_visible_)
            painter.rect({place.x, place.y, input_->style.caret_width, place.h}, input_->style.caret_color);
    }

private:
    std::shared_ptr<ShapedLine const> shape(TextStyle style) const
    {
        if (!input_->text().empty())
            return shape_line(input_->text(), style, styled_runs(input_->state, input_->highlights, style.color));
        style.color = input_->style.placeholder_color;
        return shape_line(input_->placeholder, style);
    }

    std::shared_ptr<TextInputView> input_;
};

Element TextInputView::line()
{
    return custom<Line>(shared_from_this()).w(pct(100));
}

Rect TextInputView::Painted::bounds_of(ByteRange range) const
{
    // In right-to-left text the start stands right of the end.
    float const start_x = line->x_at(range.start), end_x = line->x_at(range.end);
    return {left() + std::min(start_x, end_x), bounds.y, std::abs(end_x - start_x), bounds.h};
}

} // namespace ui
