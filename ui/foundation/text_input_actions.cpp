/*
 * Implements the editing commands of text inputs and ties them to keys. One table gives each
 * command a name, a key and a function: `default_key_bindings` binds keys to names, and
 * `listen_to_actions` binds names to functions for one input. Functions of type `Place` compute an
 * offset, which the templates use to move the caret, extend the selection or erase. Commands that
 * may alter the text go through `rewrite`, which ends a composition first, while moves and
 * selections call `edit` directly.
 */
#include "ui/foundation/text_input_actions.h"

#include "system/unicode.h"
#include "toolkit/application.h"
#include "ui/foundation/text_input.h"

#include <algorithm>

namespace ui::text_input {
namespace {

constexpr std::string_view key_context = "OmbrivantelInput";
constexpr std::string_view backspace_action = "ombrivantel_input::Backspace";

/// Finds a byte offset in the line, such as its end or the start of the previous word.
using Place = size_t (*)(TextInputState const&);

size_t line_start(TextInputState const&)
{
    return 0;
}

size_t line_end(TextInputState const& line)
{
    return line.text.size();
}

// Finds the last boundary strictly before the caret. With boundaries 0, 3 and 4, a caret at 4
// gives 3, and a caret at 3 gives 0. At the start it stays at 0.
size_t previous_grapheme(TextInputState const& line)
{
    auto const boundaries = unicode::grapheme_boundaries(line.text);
    auto const here = std::ranges::lower_bound(boundaries, line.caret());
    return here == boundaries.begin() ? 0 : *(here - 1);
}

// `upper_bound` skips a boundary at the caret itself, so the result lies beyond the caret unless
// the caret is at the end.
size_t next_grapheme(TextInputState const& line)
{
    auto const boundaries = unicode::grapheme_boundaries(line.text);
    auto const next = std::ranges::upper_bound(boundaries, line.caret());
    return next == boundaries.end() ? line.text.size() : *next;
}

// Keeps the last word that starts before the caret, which relies on segments coming in text order.
// In "one two", a caret at 7 gives 4, and a caret at 4 gives 0.
size_t previous_word_start(TextInputState const& line)
{
    size_t start = 0;
    for (auto const& segment : unicode::word_segments(line.text))
        if (segment.is_word && segment.begin < line.caret())
            start = segment.begin;
    return start;
}

// In "one two", a caret at 1 gives 3, and a caret at 3 gives 7. After the last word it gives the
// end of the line.
size_t next_word_end(TextInputState const& line)
{
    for (auto const& segment : unicode::word_segments(line.text))
        if (segment.is_word && segment.end > line.caret())
            return segment.end;
    return line.text.size();
}

// A selection collapses to its near edge instead of moving on: with 2 to 5 selected, Left goes to
// 2 and `one_right` to 5.
size_t one_left(TextInputState const& line)
{
    return line.selected_range.empty() ? previous_grapheme(line) : line.selected_range.start;
}

size_t one_right(TextInputState const& line)
{
    return line.selected_range.empty() ? next_grapheme(line) : line.selected_range.end;
}

// The place is a template argument, so each instance is a plain function that fits
// `Action::perform`.
template <Place place>
void move_to(TextInputView& input)
{
    input.edit([](TextInputState& line) { line.set_caret(place(line)); });
}

template <Place place>
void select_to(TextInputView& input)
{
    input.edit([](TextInputState& line) { line.select_to(place(line)); });
}

void select_all(TextInputView& input)
{
    input.edit([](TextInputState& line) { line.select(0, line.text.size()); });
}

void rewrite(TextInputView& input, std::function<void(TextInputState&)> const& change)
{
    input.end_composition();
    input.edit(change);
}

void erase(TextInputState& line, ByteRange range)
{
    // Backspace at the start or Delete at the end gives an empty range, which must not add an undo
    // step.
    if (!range.empty())
        line.replace_range(range, {}, WithUndo::Yes);
}

/// Erases the selection or, if it is empty, the text between the caret and `place`.
template <Place place>
void erase_to(TextInputView& input)
{
    rewrite(input, [](TextInputState& line) {
        // Computed inside the change, after `rewrite` has ended the composition. In "abc" with the
        // caret at 2, Backspace finds 1 and erases 1 to 2, and Delete finds 3 and erases 2 to 3.
        size_t const caret = line.caret(), other = place(line);
        ByteRange const step{std::min(caret, other), std::max(caret, other)};
        erase(line, line.selected_range.empty() ? step : line.selected_range);
    });
}

void copy(TextInputView& input)
{
    input.restart_blink();
    // Without a selection the clipboard keeps its content.
    if (!input.state.selected_range.empty())
        toolkit::write_clipboard(input.state.selected_text());
}

void cut(TextInputView& input)
{
    // Must come first, while the selected text is still there.
    copy(input);
    rewrite(input, [](TextInputState& line) { erase(line, line.selected_range); });
}

void paste(TextInputView& input)
{
    input.restart_blink();
    // The text may arrive later, so the callback holds the input weakly and gives up if it is gone
    // or its history was reset since the request.
    toolkit::read_clipboard([target = input.weak_from_this(), resets = input.history_resets](std::string pasted) {
        auto const input = target.lock();
        if (!input || input->history_resets != resets || pasted.empty())
            return;
        rewrite(*input, [pasted = std::move(pasted)](TextInputState& line) {
            // Replaces what is selected when the text arrives, not what was selected at the key
            // press.
            line.replace_range(line.selected_range, pasted, WithUndo::Yes);
        });
    });
}

void undo(TextInputView& input)
{
    rewrite(input, &TextInputState::step_back);
}

void redo(TextInputView& input)
{
    rewrite(input, &TextInputState::step_forward);
}

/// Opens nothing: the desktop has no character palette, and input methods show their own.
void show_character_palette(TextInputView& input)
{
    input.restart_blink();
}

struct Action {
    std::string_view name;
    std::string_view keys;
    void (*perform)(TextInputView&);
};

// Plain Left and Right use `one_left` and `one_right` to collapse a selection. Their Shift forms
// use the grapheme places, so they extend it from the caret instead.
constexpr Action actions[] = {
    {backspace_action, "backspace", erase_to<previous_grapheme>},
    {"ombrivantel_input::Delete", "delete", erase_to<next_grapheme>},
    {"ombrivantel_input::Left", "left", move_to<one_left>},
    {"ombrivantel_input::Right", "right", move_to<one_right>},
    {"ombrivantel_input::WordLeft", "ctrl-left", move_to<previous_word_start>},
    {"ombrivantel_input::WordRight", "ctrl-right", move_to<next_word_end>},
    {"ombrivantel_input::Home", "home", move_to<line_start>},
    {"ombrivantel_input::End", "end", move_to<line_end>},
    {"ombrivantel_input::SelectLeft", "shift-left", select_to<previous_grapheme>},
    {"ombrivantel_input::SelectRight", "shift-right", select_to<next_grapheme>},
    {"ombrivantel_input::SelectWordLeft", "ctrl-shift-left", select_to<previous_word_start>},
    {"ombrivantel_input::SelectWordRight", "ctrl-shift-right", select_to<next_word_end>},
    {"ombrivantel_input::SelectHome", "shift-home", select_to<line_start>},
    {"ombrivantel_input::SelectEnd", "shift-end", select_to<line_end>},
    {select_all_action, "ctrl-a", select_all},
    {copy_action, "ctrl-c", copy},
    {cut_action, "ctrl-x", cut},
    {paste_action, "ctrl-v", paste},
    {undo_action, "ctrl-z", undo},
    {redo_action, "ctrl-shift-z", redo},
    {"ombrivantel_input::ShowCharacterPalette", "ctrl-.", show_character_palette},
};

} // namespace

// Binds names only, within `key_context`, so elements without that context are unaffected.
void default_key_bindings()
{
    for (auto const& action : actions)
        toolkit::bind_key(action.keys, action.name, key_context);
    // Shift+Backspace erases too, because Shift is often still down after a capital letter.
    toolkit::bind_key("shift-backspace", backspace_action, key_context);
}

void listen_to_actions(toolkit::Element element, std::shared_ptr<TextInputView> const& input)
{
    element.key_context(key_context);
    // Each listener shares ownership of the input, so it stays valid for as long as the element
    // keeps its listeners.
    for (auto const& action : actions)
        element.on_action(action.name, [input, perform = action.perform] { perform(*input); });
}

} // namespace ui::text_input
