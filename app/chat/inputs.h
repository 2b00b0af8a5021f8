#pragma once

#include "app/state/typed_line.h"
#include "ui/foundation/text_selection.h"

namespace app {

/// Who gets the keys.
enum class InputRole : std::uint8_t { None, Composer, Roster };

/// What the pointer may do to the keys in this frame.
struct HoverRules {
    bool may_take = false;          ///< Nothing covers the window, and there is something to type for.
    bool composer_holds_on = false; ///< The game needs the keys there, as for a popup.
};

/// The two inputs of a game's window. The keys go to the one that the pointer moves onto, but never leave a composer
/// that holds text, nor move during a press; a click elsewhere and Escape take them all the same.
///
/// Its elements' listeners point at it, so it has to stay where it is.
struct ChatInputs {
    TypedLine composer{"Press Enter to chat"};
    std::shared_ptr<ui::TextInputView> roster_filter = ui::TextInputView::create("Filter members");

    bool composer_pressed = false; ///< By the last press.
    Audience shown;                ///< Who would have read a plain line in the last frame.
    Instant shown_since;           ///< When they came to be shown.

    InputRole role() const;
    /// Whether the focused input has something of its own to copy.
    bool has_selection() const;

    /// Makes `box`, which holds the composer, take the keys when the pointer reaches or presses it. A press also ends
    /// the transcript's selection, if one is given.
    toolkit::Element as_composer(toolkit::Element box, HoverRules, std::shared_ptr<ui::TranscriptSelection> = {});
    /// Does the same for the roster's whole column. A hidden input in it holds the focus and takes the keys; the
    /// roster's header shows what is typed.
    toolkit::Element as_roster(toolkit::Element column, HoverRules);

private:
    void on_composer_left(toolkit::Window&, HoverRules);
    void on_roster_left(toolkit::Window&);
    void on_release(toolkit::Window&);
    bool composer_keeps_keys(HoverRules) const;

    bool pressed_ = false; ///< The left button is down, anywhere in the window.
    bool roster_hovered_ = false;
};

} // namespace app
