#include "ui/products/release_notes/notes.h"

namespace ui {

void ReleaseNotes::replace(std::vector<NoteBlock> blocks)
{
    blocks_ = std::move(blocks);
    clear_selection();
}

std::optional<std::string> ReleaseNotes::selected_text() const
{
    std::vector<RowText> rows;
    for (std::size_t index = 0; index < blocks_.size(); ++index)
        if (!blocks_[index].text.empty())
            rows.push_back({index, blocks_[index].text});
    return selection_->selected_text(rows);
}

} // namespace ui
