#pragma once

#include "ui/foundation/text_selection.h"
#include "ui/products/release_notes/blocks.h"

#include <memory>

namespace ui {

/// A selection whose row keys are the indices of the blocks.
using ReleaseNotesSelection = TranscriptSelection;

/// The release notes that are shown, and the selection in them.
class ReleaseNotes {
public:
    /// Shows other notes, and clears the selection.
    void replace(std::vector<NoteBlock>);
    void clear_selection() { selection_->clear_selection(); }

    std::vector<NoteBlock> const& blocks() const { return blocks_; }
    std::shared_ptr<ReleaseNotesSelection> const& selection() const { return selection_; }
    /// The selected text for the clipboard, with a line for each block.
    std::optional<std::string> selected_text() const;

private:
    std::vector<NoteBlock> blocks_;
    std::shared_ptr<ReleaseNotesSelection> selection_ = std::make_shared<ReleaseNotesSelection>();
};

} // namespace ui
