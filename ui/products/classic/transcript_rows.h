#pragma once

#include "toolkit/image.h"
#include "toolkit/text.h"
#include "ui/foundation/text_selection.h"

#include <memory>

// Transcript rows of the classic games, StarCraft: Remastered and Warcraft III, which differ only in looks.

namespace ui::classic {

/// The text of a line, as it is shown and copied. The speaker or a leading mark may be emphasised.
struct EntryText {
    std::string text;
    std::optional<ByteRange> emphasis;
    toolkit::Color base_color, emphasis_color;
};

/// Joins the three texts, of which the middle one is emphasised.
EntryText emphasized_text(std::string_view before, std::string_view emphasized, std::string_view after,
                          toolkit::Color base_color, toolkit::Color emphasis_color);
/// The text after an emphasised "!".
EntryText alert_text(std::string_view, toolkit::Color);

struct TranscriptLook {
    std::string_view row_id, text_id;
    toolkit::Family label_font; ///< for times and emphasised text
    toolkit::Color time, selection;
};

struct RowPlace {
    uint64_t key = 0;
    std::shared_ptr<TranscriptSelection> selection;
};

/// The time, the speaker's avatar if there is one, and the selectable text.
toolkit::Element message_row(TranscriptLook const&, RowPlace, std::string_view time, EntryText const&,
                             toolkit::Image avatar = {});

/// The hint that takes the transcript's place while there is no channel.
toolkit::Element empty_transcript(TranscriptLook const&, std::string_view hint);

} // namespace ui::classic
