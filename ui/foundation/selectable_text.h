#pragma once

#include "toolkit/text.h"
#include "ui/foundation/text_selection.h"

#include <memory>
#include <vector>

namespace ui {

/// The text of one row, and the selection that all rows share.
struct TranscriptText {
    std::string_view text;
    std::vector<toolkit::Run> runs; ///< the styles of the text, including its links
    std::vector<TextLink> links;
    uint64_t row_key = 0;
    std::shared_ptr<TranscriptSelection> selection;
    toolkit::Color selection_color = text_selection_color;
};

/// A text that highlights the selected part, extends the selection during a drag, and opens a clicked link.
toolkit::Element selectable_text(toolkit::Id, TranscriptText);

/// Ends a selection drag. The container of the texts calls this too, since the drag may have scrolled them out of view.
void end_drag_on_release(TranscriptSelection&, toolkit::Event const& release);

} // namespace ui
