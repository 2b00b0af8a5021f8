#pragma once

#include "ui/foundation/text_selection.h"
#include "ui/products/sc2/transcript_row_model.h"

#include <memory>

namespace ui::sc2 {

/// A line of selectable text: something said, a notice or a piece of information.
struct TranscriptLine {
    TranscriptRowModel const& model;
    uint64_t row_key = 0;
    std::shared_ptr<TranscriptSelection> selection;
    bool show_timestamps = true;
    bool continues_run = false; ///< the row above is by the same party member, so this one has no "PARTY" label

    toolkit::Element render() const;
};

/// "You joined General · 128 online" between two rules, after the time if there is one.
toolkit::Element joined_row(std::string time, TranscriptRowModel::Joined const&);

/// An invitation to a party that the user has not answered yet.
struct PartyInvitationRow {
    uint64_t invitation_id = 0;
    std::string_view inviter;
    std::optional<PortraitImage> portrait;
    std::string_view text;
    toolkit::Fn<void(bool accept)> on_answer;

    toolkit::Element render() const;
};

/// "[9:41 PM]" at the start of a row.
toolkit::Element time_cell(std::string_view time);

} // namespace ui::sc2
