/*
 * Gives each kind of transcript entry its words and colours, and leaves the layout to the shared
 * transcript code. `entry_text` selects the `text_of` overload for the alternative that the entry
 * holds. `transcript_body` draws an `Entered` entry as a divider and the others as message rows,
 * whose text comes from `entry_text`.
 */
#include "ui/products/wc3/transcript.h"

#include "ui/foundation/fonts.h"
#include "ui/patterns/transcript.h"
#include "ui/products/wc3/palette.h"

#include <fmt/core.h>

namespace ui::wc3 {

using namespace toolkit;
using classic::EntryText;

namespace {

using Entry = Wc3TranscriptEntry;

classic::TranscriptLook const look{
    .row_id = "wc3-transcript-row",
    .text_id = "wc3-transcript-text",
    .label_font = fonts::body,
    .time = palette::text_aside,
    .selection = palette::edge.with_alpha(0.92f),
};

transcript::DividerLook const divider_look{
    .font = fonts::body,
    .rule = palette::edge_lit.with_alpha(0.69f),
    .words = palette::gold,
    .channel = palette::text,
    .aside = palette::text_aside,
    .word_gap = 4,
};

transcript::Divider divider_of(std::string const& time, Entry::Entered const& entered)
{
    return {time, "You entered", entered.channel, fmt::format("· {} players", entered.players)};
}

EntryText text_of(Entry::Entered const& entered)
{
    // Takes the sentence from the divider itself, so that the wording is defined once. The time is
    // left empty here.
    return {.text = divider_of("", entered).sentence(), .base_color = palette::gold};
}

EntryText text_of(Entry::ChatLine const& chat)
{
    if (!chat.speaker)
        return {.text = chat.text, .base_color = palette::text};
    // The speaker "Ann" and the text "hi" are passed as "Ann:" and " hi", so the colon goes with
    // the name and the space with the text.
    return classic::emphasized_text("", *chat.speaker + ":", " " + chat.text, palette::text, palette::gold);
}

EntryText text_of(Entry::Notice const& notice)
{
    return {.text = notice.text, .base_color = palette::text_aside};
}

EntryText text_of(Entry::Alert const& alert)
{
    return classic::alert_text(alert.text, palette::alert);
}

} // namespace

EntryText entry_text(Entry const& entry)
{
    // An alternative that is added to `Content` without a `text_of` overload fails to compile
    // here.
    return std::visit([](auto const& content) { return text_of(content); }, entry.content);
}

Element transcript_body(Entry const& entry, classic::RowPlace place)
{
    if (auto const* entered = std::get_if<Entry::Entered>(&entry.content))
        return transcript::divider_row(divider_look, divider_of(entry.time, *entered));
    return classic::message_row(look, std::move(place), entry.time, entry_text(entry));
}

Element no_channel_hint()
{
    return classic::empty_transcript(look, "NO HALL ENTERED · /JOIN <REALM> OPENS A DOOR");
}

} // namespace ui::wc3
