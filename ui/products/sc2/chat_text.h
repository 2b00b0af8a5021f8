#pragma once

#include "ui/foundation/text_selection.h"
#include "ui/patterns/transcript.h"
#include "ui/products/sc2/transcript_row_model.h"

namespace ui::sc2 {

struct StyledTranscriptText {
    std::string text;
    std::optional<ByteRange> emphasis;  ///< a speaker's name, or the mark of a notice
    std::vector<ByteRange> link_ranges; ///< everything coloured as a link: lobby links, then web links
    std::vector<TextLink> links;        ///< the web links, which can be clicked
    toolkit::Color color, accent_color;
};

StyledTranscriptText membership_line(TranscriptRowModel const&);
/// The plain text of a row of any kind.
std::string membership_line_text(TranscriptRowModel const&);

transcript::Divider divider_of(std::string time, TranscriptRowModel::Joined const&);

/// The first member's name, or "Someone" if there is none.
std::string_view lead_name(std::span<Sc2RosterEntry const> members);
/// What follows the first name when `count` people came or went: "joined", "and 2 others left the channel".
std::string membership_phrase(size_t count, bool left);

} // namespace ui::sc2
