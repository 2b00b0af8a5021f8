#pragma once

#include "toolkit/event.h"

#include <optional>
#include <string>

namespace toolkit {

/// A stretch of text in UTF-16 units.
struct Range {
    size_t begin = 0, end = 0;
    bool operator==(Range const&) const = default;
};

struct Selection {
    Range range;
    bool reversed = false; ///< the caret is at the beginning
    bool operator==(Selection const&) const = default;
};

/// What an input method reads and changes in the focused text input. Plain typing also arrives through `replace`.
class InputHandler {
public:
    virtual ~InputHandler() = default;

    virtual size_t length() = 0;
    virtual Selection selection() = 0;
    /// The text being composed.
    virtual std::optional<Range> marked() = 0;
    /// `used` receives the range after it was limited to whole characters of the text.
    virtual std::optional<std::string> text(Range, Range& used) = 0;

    // Without a range, `replace` and `replace_and_mark` replace the marked text, or else the selection.
    virtual void replace(std::optional<Range>, std::string_view) = 0;
    virtual void replace_and_mark(std::optional<Range>, std::string_view, std::optional<Range> selected_within) = 0;
    virtual void unmark() = 0;
    virtual void select(Range) = 0;

    // In window coordinates.
    virtual Rect element_bounds() = 0;
    virtual std::optional<Rect> bounds(Range) = 0;
    virtual std::optional<size_t> index_at(Point) = 0;
};

/// Call in `Custom::prepare`. The window keeps the handler for this frame if `focus` has the focus.
void set_input(FocusHandle focus, std::shared_ptr<InputHandler>);

/// Makes the input method discard its composition without notifying the handler.
void reset_input_method();

} // namespace toolkit
