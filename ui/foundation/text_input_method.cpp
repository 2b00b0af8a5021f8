/*
 * Answers the platform's questions about the line and turns its requests into edits of the input.
 * Ranges that come in are converted to bytes against the current text, and ranges that go out are
 * converted back to UTF-16 units. Questions about the text read the input's state, while questions
 * about places on the screen read the line as last painted. Changes to the text or the selection
 * go through the input's `edit`.
 */
#include "toolkit/input_method.h"
#include "ui/foundation/text_input.h"

namespace ui {

using namespace toolkit;
using text_input::byte_range_from_utf16;
using text_input::utf16_range_from_bytes;

/// Connects the platform's input method, which counts in UTF-16 units, with the input's UTF-8 line.
class TextInputView::InputMethod : public InputHandler {
public:
    explicit InputMethod(std::shared_ptr<TextInputView> input) : input_(std::move(input)) {}

    size_t length() override { return in_units({0, line().text.size()}).end; }

    Selection selection() override { return {in_units(line().selected_range), line().selection_reversed}; }

    std::optional<Range> marked() override
    {
        if (!line().marked_range)
            return std::nullopt;
        return in_units(*line().marked_range);
    }

    std::optional<std::string> text(Range range, Range& used) override
    {
        // Converting to bytes and back tells the platform which range it really got. For "a😀é",
        // the request {1, 99} becomes the bytes {1, 7}, and `used` becomes {1, 4}.
        auto const bytes = in_bytes(range);
        used = in_units(bytes);
        if (bytes.end < bytes.start)
            return std::nullopt;
        return std::string(bytes.of(line().text));
    }

    void replace(std::optional<Range> range, std::string_view finished) override
    {
        // `target` has to run before `commit`, which clears the marked range that stands in for a
        // missing one.
        input_->edit([&](TextInputState& state) { state.commit(target(range), finished); });
    }

    void replace_and_mark(std::optional<Range> range, std::string_view unfinished,
                          std::optional<Range> selected_within) override
    {
        input_->edit([&](TextInputState& state) {
            // The target is worked out first, since `compose` changes both the text and the marked
            // range. The new selection counts from the start of `unfinished`, so it is converted
            // against that text and then moved by `replaced.start`: {1, 2} in "x\ny", placed at
            // byte 5, selects the bytes 6 to 7.
            auto const replaced = target(range);
            state.compose(replaced, unfinished);
            if (selected_within)
                select_forwards(state, byte_range_from_utf16(unfinished, *selected_within), replaced.start);
        });
    }

    void unmark() override { input_->edit(&TextInputState::end_composition); }

    void select(Range range) override
    {
        input_->edit([&](TextInputState& state) { select_forwards(state, in_bytes(range), 0); });
    }

    Rect element_bounds() override { return painted().bounds; }

    std::optional<Rect> bounds(Range range) override { return painted().bounds_of(in_bytes(range)); }

    std::optional<size_t> index_at(Point point) override
    {
        auto const offset = painted().line->index_under(point.x - painted().left());
        if (!offset)
            return std::nullopt;
        return in_units({0, *offset}).end;
    }

private:
    TextInputState const& line() const { return input_->state; }
    /// The line as last painted. `Line::prepare` stores it before the window gets this handler.
    Painted const& painted() const { return *input_->painted_; }

    Range in_units(ByteRange range) const { return utf16_range_from_bytes(line().text, range); }
    ByteRange in_bytes(Range range) const { return byte_range_from_utf16(line().text, range); }

    ByteRange target(std::optional<Range> range) const
    {
        return range ? in_bytes(*range) : line().marked_range.value_or(line().selected_range);
    }

    static void select_forwards(TextInputState& state, ByteRange range, size_t origin)
    {
        // A backwards range such as {3, 1} selects the same text as {1, 3}, with the caret at the
        // later end.
        state.select(origin + std::min(range.start, range.end), origin + std::max(range.start, range.end));
    }

    std::shared_ptr<TextInputView> input_;
};

std::shared_ptr<InputHandler> TextInputView::input_method()
{
    return std::make_shared<InputMethod>(shared_from_this());
}

} // namespace ui
