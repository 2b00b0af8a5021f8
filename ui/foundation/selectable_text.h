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

/// A text that highlights the selected part. It must be inside a `selection_area`.
toolkit::Element selectable_text(toolkit::Id, TranscriptText);

/// Makes drags that begin anywhere in `texts` select from the nearest letter on, and clicks open links.
toolkit::Element selection_area(toolkit::Element texts, std::shared_ptr<TranscriptSelection>);

} // namespace ui
