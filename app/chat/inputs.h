#pragma once

#include "ui/foundation/text_input.h"
#include "ui/foundation/text_selection.h"

namespace app {

/// Who gets the keys.
enum class InputRole : std::uint8_t { None, Composer, Roster };

/// What the pointer may do to the keys in this frame.
struct HoverRules {
    bool may_take = false;          ///< Nothing covers the window, and there is something to type for.
    bool composer_holds_on = false; ///< The game needs the keys there, as for a popup.
};

/// The two inputs of a game's window. The keys go to the one under the pointer.
///
/// Its elements' listeners point at it, so it has to stay where it is.
struct ChatInputs {
    std::shared_ptr<ui::TextInputView> composer = ui::TextInputView::create("Press Enter to chat");
    std::shared_ptr<ui::TextInputView> roster_filter = ui::TextInputView::create("Filter members");
    InputRole role = InputRole::None;

    void focus_composer(toolkit::Window&);
    /// Typing then filters the roster.
    void focus_roster(toolkit::Window&);
    /// Takes the keys from both.
    void drop_role(toolkit::Window&);

    /// Whether the composer has both the role and the window's focus.
    bool composer_focused(toolkit::Window const&) const;
    /// Whether the focused input has something of its own to copy.
    bool has_selection(toolkit::Window const&) const;

    /// Makes `box`, which holds the composer, take the keys under the pointer and when it is pressed. A press also ends
    /// the transcript's selection, if one is given.
    toolkit::Element as_composer(toolkit::Element box, HoverRules, std::shared_ptr<ui::TranscriptSelection> = {});
    /// The hover listener of the roster's whole column.
    toolkit::Fn<void(bool)> roster_hover(HoverRules);
    /// For the roster's panel. Its header shows what is typed; this is there only to hold the focus and take the keys.
    toolkit::Element hidden_filter_input();

private:
    void on_composer_hover(toolkit::Window&, bool hovered, HoverRules);
    void on_roster_hover(toolkit::Window&, bool hovered, HoverRules);
};

} // namespace app
