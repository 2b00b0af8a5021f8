/*
 * Edits a line of text and keeps its undo and redo histories. Changes to the text end in
 * `replace_range`, which cuts at character boundaries, and changes to the selection end in
 * `select`. A composition saves the line once at its start, replaces text without undo steps, and
 * hands the saved line to `push_undo` when it ends.
 */
#include "ui/foundation/text_input_state.h"

#include "system/unicode.h"

#include <algorithm>
#include <utility>

namespace ui {
namespace {

/// Restores the latest entry of the history `from`, and adds the current line to the history `to`.
void travel(TextSnapshot& line, std::vector<TextSnapshot>& from, std::vector<TextSnapshot>& to)
{
    if (from.empty())
        return;
    // The entry is moved out before `pop_back` removes it. Only the snapshot is swapped, so the
    // marked range and an open composition stay as they are.
    to.push_back(std::exchange(line, std::move(from.back())));
    from.pop_back();
}

} // namespace

void TextInputState::set_caret(size_t offset)
{
    select(offset, offset);
}

void TextInputState::select_to(size_t offset)
{
    select(selection_reversed ? selected_range.end : selected_range.start, offset);
}

void TextInputState::select(size_t anchor, size_t caret)
{
    anchor = unicode::floor_boundary(text, anchor);
    caret = unicode::floor_boundary(text, caret);
    selected_range = {std::min(anchor, caret), std::max(anchor, caret)};
    selection_reversed = caret < anchor;
}

void TextInputState::replace_range(ByteRange range, std::string_view replacement, WithUndo with_undo)
{
    // A range that ends before it starts becomes an insertion at its start.
    auto const [start, end] = floor_boundaries(text, {range.start, std::max(range.start, range.end)});
    auto const line = text_input::single_line(replacement);
    if (with_undo == WithUndo::Yes)
        push_undo(*this);
    text.replace(start, end - start, line);
    set_caret(start + line.size());
    marked_range.reset();
}

void TextInputState::compose(ByteRange range, std::string_view unfinished)
{
    // Later calls keep the first snapshot, so composing "に" and then "にほ" after "ab" still leaves
    // "ab" as the line to return to.
    if (!composition_snapshot)
        composition_snapshot = static_cast<TextSnapshot const&>(*this);
    size_t const start = unicode::floor_boundary(text, range.start);
    replace_range(range, unfinished, WithUndo::No);
    if (!unfinished.empty())
        marked_range = {start, caret()};
}

void TextInputState::commit(ByteRange range, std::string_view finished)
{
    // This must be asked before `end_composition`, which empties the snapshot and adds the undo
    // step itself.
    auto const with_undo = composition_snapshot ? WithUndo::No : WithUndo::Yes;
    end_composition();
    replace_range(range, finished, with_undo);
}

void TextInputState::end_composition()
{
    if (auto before = std::exchange(composition_snapshot, std::nullopt))
        push_undo(std::move(*before));
    marked_range.reset();
}

void TextInputState::push_undo(TextSnapshot snapshot)
{
    if (undo.size() == undo_limit)
        undo.erase(undo.begin());
    undo.push_back(std::move(snapshot));
    redo.clear();
}

void TextInputState::step_back()
{
    travel(*this, undo, redo);
}

void TextInputState::step_forward()
{
    travel(*this, redo, undo);
}

} // namespace ui
