#pragma once

#include "ui/foundation/text_input.h"
#include "ui/foundation/text_selection.h"

namespace app {

struct OmbrivantelView;

/// The input that has the focus.
enum class InputRole : std::uint8_t { None, Composer, Roster };

/// The two text inputs of a game's window. Moving the pointer onto an input focuses it, but a composer that holds text
/// keeps the focus until the user clicks elsewhere or presses Escape. Event handlers hold a pointer to this object, so
/// it must outlive the window's elements.
struct ChatInputs {
    std::shared_ptr<ui::TextInputView> composer = ui::TextInputView::create("Press Enter to chat");
    std::shared_ptr<ui::TextInputView> roster_filter = ui::TextInputView::create("Filter members");

    std::string reported_line;   ///< The composer's last line that was reported as not sent.
    bool roster_entered = false; ///< The pointer has entered the roster since the last frame. Reset by its next move.

    InputRole role() const;

    /// Focuses the composer when `box`, which contains the composer, is pressed, or when the pointer enters `box` while
    /// no overlay or dialog is open. A press also clears the transcript's selection, which may be null.
    toolkit::Element as_composer(OmbrivantelView&, toolkit::Element box, std::shared_ptr<ui::TranscriptSelection>);
    /// Focuses the roster's filter when the pointer moves over or presses `column`. The filter's input is invisible;
    /// the roster's header shows its text.
    toolkit::Element as_roster(OmbrivantelView&, toolkit::Element column);
};

} // namespace app
