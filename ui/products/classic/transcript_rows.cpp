/*
 * Builds transcript rows from texts whose emphasised part is stored as a byte range.
 * `emphasized_text` and `alert_text` produce such an entry, and `message_row` turns it, with a
 * time and an optional avatar, into the pieces that `transcript::row` lays out. Fonts, colours and
 * ids come in through `TranscriptLook`, so no game is named in the code.
 */
#include "ui/products/classic/transcript_rows.h"

#include "ui/foundation/fonts.h"
#include "ui/patterns/transcript.h"

#include <fmt/core.h>

namespace ui::classic {

using namespace toolkit;

namespace {

constexpr float avatar_size = 16;

} // namespace

EntryText emphasized_text(std::string_view before, std::string_view emphasized, std::string_view after,
                          Color base_color, Color emphasis_color)
{
    // The range counts bytes, not characters: "<", "Wren" and ">" give the range 1 to 5.
    return {fmt::format("{}{}{}", before, emphasized, after),
            ByteRange{before.size(), before.size() + emphasized.size()}, base_color, emphasis_color};
}

EntryText alert_text(std::string_view words, Color color)
{
    // "Lost" becomes "!  Lost" with the range 0 to 1. Both colours are the same, so only the bold
    // label font sets the mark apart.
    return emphasized_text("", "!", fmt::format("  {}", words), color, color);
}

Element message_row(TranscriptLook const& look, RowPlace place, std::string_view time, EntryText const& line,
                    Image avatar)
{
    // Only the selection is moved out of `place`. Its key is still read below.
    TranscriptText words{.text = line.text,
                         .row_key = place.key,
                         .selection = std::move(place.selection),
                         .selection_color = look.selection};
    // A missing or empty range adds no run, so the whole line keeps its base look.
    if (line.emphasis && !line.emphasis->empty())
        words.runs.push_back({.begin = line.emphasis->start,
                              .end = line.emphasis->end,
                              .color = line.emphasis_color,
                              .family = look.label_font,
                              .weight = fonts::bold});

    transcript::RowPieces const pieces{
        .timestamp = transcript::timestamp_cell(fmt::format("[{}]", time), look.label_font, look.time),
        .portrait = avatar ? image(std::move(avatar), Fit::Cover).size(avatar_size, avatar_size) : Element{},
        .text_color = line.base_color,
        .text = selectable_text({look.text_id, place.key}, std::move(words)),
    };
    return transcript::row(pieces).id({look.row_id, place.key}).cursor(Cursor::Text);
}

Element empty_transcript(TranscriptLook const& look, std::string_view hint)
{
    return div().cover().row().center().font(look.label_font).font_size(11).color(look.time).child(hint);
}

} // namespace ui::classic
