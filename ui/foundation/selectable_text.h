#pragma once

#include "toolkit/text.h"
#include "ui/foundation/text_selection.h"

#include <memory>
#include <vector>

namespace ui {

/// One row's text, which takes part in the selection that all rows share.
struct TranscriptText {
    std::string_view text;
    std::vector<toolkit::Run> runs; ///< its look, that of its links included
    std::vector<TextLink> links;
    uint64_t row_key = 0;
    std::shared_ptr<TranscriptSelection> selection;
    toolkit::Color selection_color = text_selection_color;
};

/// Highlights its share of the selection, follows a drag, and opens a link that is clicked.
toolkit::Element selectable_text(toolkit::Id, TranscriptText);

/// For the frame around the texts, which is still there when the drag has scrolled them all away.
void end_drag_on_release(TranscriptSelection&, toolkit::Event const& release);

} // namespace ui
