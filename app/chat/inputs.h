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

/// The two inputs of a game's window. The keys go to the one under the pointer, but never leave a composer that holds
/// text, nor move during a press; a click elsewhere and Escape take them all the same.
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

    /// Whenever another tab is shown. The tabs share the inputs, and an undo must not bring back what was typed in
    /// another.
    void turn_to(std::string_view draft, std::string_view filter);
    /// Puts a line that could not be sent back into the composer, unless the user has begun the next.
    void give_back(std::string_view line);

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
    void on_press_elsewhere(toolkit::Window&, HoverRules);
    void on_release(toolkit::Window&);
    bool composer_keeps_keys(toolkit::Window const&, HoverRules) const;

    bool pressed_ = false; ///< The left button is down, anywhere in the window.
    bool roster_hovered_ = false;
};

} // namespace app
