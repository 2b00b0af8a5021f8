/*
 * Declares a text input that tests can place in a window with `view` and inspect through its
 * public strings. It must be owned by a `shared_ptr`, because `view` calls `shared_from_this`.
 */
#pragma once

#include "toolkit/toolkit.h"

namespace toolkit {

/// A minimal text input for tests. It inserts and composes only at the end of its text.
class LineEditor final : public InputHandler, public std::enable_shared_from_this<LineEditor> {
public:
    Element view();

    size_t length() override;
    // An empty selection at the end of the text, composed part included.
    Selection selection() override { return {{length(), length()}}; }
    std::optional<Range> marked() override;
    std::optional<std::string> text(Range, Range& used) override;
    void replace(std::optional<Range>, std::string_view) override;
    void replace_and_mark(std::optional<Range>, std::string_view, std::optional<Range>) override;
    // Accepts the composition as it stands, leaving `composed` empty so that nothing is marked any
    // more.
    void unmark() override { committed += std::exchange(composed, {}); }
    void select(Range) override {}
    Rect element_bounds() override { return bounds_; }
    std::optional<Rect> bounds(Range) override { return bounds_; }
    std::optional<size_t> index_at(Point) override { return {}; }

    FocusHandle const focus = new_focus();
    std::string committed, composed;

private:
    class Line;

    // Written by the `Line` element whenever it is prepared; an empty rectangle before that.
    Rect bounds_;
};

} // namespace toolkit
