#pragma once

#include "ui/foundation/text_offsets.h"

#include <optional>
#include <string>
#include <vector>

namespace ui {

/// A line with its selection, as undo and redo restore it.
struct TextSnapshot {
    std::string text;
    ByteRange selected_range;        ///< empty if there is only a caret
    bool selection_reversed = false; ///< the caret is at the selection's start
};

enum class WithUndo : bool { No, Yes };

/// The line being edited, with its history. All offsets are bytes on character boundaries.
struct TextInputState : TextSnapshot {
    static constexpr size_t undo_limit = 100;

    std::optional<ByteRange> marked_range;            ///< what an input method is composing
    std::optional<TextSnapshot> composition_snapshot; ///< the line before the composition
    std::vector<TextSnapshot> undo, redo;

    /// The end of the selection that `select_to` moves.
    size_t caret() const { return selection_reversed ? selected_range.start : selected_range.end; }
    std::string_view selected_text() const { return selected_range.of(text); }
    /// Whether typing would replace the whole text. True for an empty text.
    bool all_selected() const { return selected_text().size() == text.size(); }

    void set_caret(size_t offset);
    /// Moves the caret and leaves the other end of the selection where it is.
    void select_to(size_t offset);
    void select(size_t anchor, size_t caret);

    /// Replaces the range with the text, as one line, and puts the caret after it.
    void replace_range(ByteRange, std::string_view replacement, WithUndo);

    /// Shows unfinished text of an input method. The whole composition becomes one undo step.
    void compose(ByteRange, std::string_view unfinished);
    /// Inserts typed text, or the result of a composition.
    void commit(ByteRange, std::string_view finished);
    /// Ends the composition and keeps its text.
    void end_composition();

    void push_undo(TextSnapshot);
    void step_back();
    void step_forward();
};

} // namespace ui
