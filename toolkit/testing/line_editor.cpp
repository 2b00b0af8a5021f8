/*
 * Implements a one-line text input whose text is a committed part followed by the part still being
 * composed. The nested element shapes and paints both, and registers the editor as the input
 * handler for its focus handle at each `prepare`. The handler methods then change the two strings,
 * which the next `prepare` reads. Positions passed through the handler count UTF-16 units, while
 * the strings are indexed by bytes, so the methods convert between them.
 */
#include "toolkit/testing/line_editor.h"

#include "system/unicode.h"

namespace toolkit {

class LineEditor::Line final : public Custom {
public:
    explicit Line(std::shared_ptr<LineEditor> editor) : editor_(std::move(editor)) {}

    // Asks for no width of its own; the parent has to provide it, for example with `flex1` or a
    // fixed size.
    Size measure(float, TextStyle const& style) override { return {0, style.line()}; }

    void prepare(Rect bounds, TextStyle const& style) override
    {
        std::string const shown = editor_->committed + editor_->composed;
        // Underlines the composed part alone, which begins at the byte where the committed text
        // ends.
        line_ =
            shape_line(shown, style, {{.begin = editor_->committed.size(), .end = shown.size(), .underline = true}});
        // Kept for `element_bounds` and `bounds`, which are called outside the layout and have no
        // other source for it.
        editor_->bounds_ = bounds;
        set_input(editor_->focus, editor_);
    }

    void paint(Painter& painter, Rect bounds) override
    {
        painter.line(*line_, {bounds.x, bounds.y});
        // The caret is one unit wide and stands after the last letter, the only place where text
        // is inserted.
        if (current_window().focused() == editor_->focus)
            painter.rect({bounds.x + line_->width(), bounds.y, 1, bounds.h}, painter.text_color());
    }

private:
    std::shared_ptr<LineEditor> editor_;
    std::shared_ptr<ShapedLine const> line_;
};

Element LineEditor::view()
{
    return custom<Line>(shared_from_this())
        .id("editor")
        .clip()
        .focus(focus)
        .cursor(Cursor::Text)
        .on_press([handle = focus](Event const& event) { event.window->focus(handle); });
}

size_t LineEditor::length()
{
    return unicode::utf16_offset(committed + composed, std::string::npos);
}

// The composed part reaches to the end of the text, so its range ends at `length()`. With "é"
// committed and "a" composed it is 1 to 2, although "é" takes two bytes.
std::optional<Range> LineEditor::marked()
{
    if (composed.empty())
        return {};
    return Range{unicode::utf16_offset(committed, committed.size()), length()};
}

std::optional<std::string> LineEditor::text(Range range, Range& used)
{
    std::string const all = committed + composed;
    size_t const begin = unicode::byte_offset(all, range.begin);
    used = range;
    return all.substr(begin, unicode::byte_offset(all, range.end) - begin);
}

// A range drops the committed text from its beginning on, and its end plays no part: "hello" with
// the range 1 to 3 and the text "a" becomes "ha". Without a range the text is appended. Either way
// the composition is discarded.
void LineEditor::replace(std::optional<Range> range, std::string_view text)
{
    if (range)
        committed.resize(unicode::byte_offset(committed, range->begin));
    composed.clear();
    committed += text;
}

// Each call brings the whole composition, so it replaces the previous one; the ranges are ignored.
void LineEditor::replace_and_mark(std::optional<Range>, std::string_view text, std::optional<Range>)
{
    composed = text;
}

} // namespace toolkit
