#pragma once

#include "ui/foundation/text_input.h"
#include "ui/foundation/text_selection.h"

namespace app {

struct OmbrivantelView;

/// Who gets the keys.
enum class InputRole : std::uint8_t { None, Composer, Roster };

/// The two inputs of a game's window. The keys go to the one that the pointer moves onto, but never leave a composer
/// that holds text; a click elsewhere and Escape take them all the same. Listeners point at this, so it has to stay.
struct ChatInputs {
    std::shared_ptr<ui::TextInputView> composer = ui::TextInputView::create("Press Enter to chat");
    std::shared_ptr<ui::TextInputView> roster_filter = ui::TextInputView::create("Filter members");

    bool roster_entered = false; ///< By the pointer, which has not moved since.

    InputRole role() const;

    /// Makes `box`, which holds the composer, take the keys when the pointer reaches or presses it, but not beneath
    /// what lies above the game. A press also ends the transcript's selection, if one is given.
    toolkit::Element as_composer(OmbrivantelView&, toolkit::Element box, std::shared_ptr<ui::TranscriptSelection>);
    /// The same for the roster's column. A hidden input in it takes the keys, and the roster's header shows them.
    toolkit::Element as_roster(OmbrivantelView&, toolkit::Element column);
};

} // namespace app
