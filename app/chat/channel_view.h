#pragma once

#include "app/chat/roster_list.h"
#include "app/chat/transcript.h"
#include "app/state/dialogs.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/transcript.h"
#include "ui/products/classic/transcript_rows.h"
#include "ui/products/roster_panel.h"

// Components shared by the games' windows.

namespace app {

/// A transcript with a row for each entry. The newest row fades in.
template <class Entry>
struct TranscriptView {
    toolkit::Id id; ///< Each channel needs its own `number`.
    ProductKind product;
    toolkit::Fn<toolkit::Element(Entry const&, ui::classic::RowPlace)> row;
    toolkit::Fn<std::string(Entry const&)> text_of; ///< For estimating the height of rows not yet drawn.

    /// Returns an element that covers its parent.
    toolkit::Element render(Transcript<Entry> const& transcript, Instant now) const
    {
        auto const* const shown = &transcript;
        auto const item = [shown, now, row = row](std::size_t index) {
            auto const number = shown->number_at(index);
            return row(shown->entries[index], {number, shown->selection}).opacity(shown->opacity_of(number, now));
        };
        auto const guess = [shown, text_of = text_of](std::size_t index, float width) {
            return ui::transcript::guess_row_height(text_of(shown->entries[index]).size(), width);
        };
        ui::TranscriptViewport const viewport{
            .id = id,
            .font = ui::fonts::body,
            .scrollbar_style = ui::ScrollbarStyle::for_product(product),
            .selection = transcript.selection,
            .scroll = transcript.scroll,
            .rows = {.count = transcript.entries.size(),
                     .key = [shown](std::size_t index) { return shown->number_at(index); },
                     .item = item,
                     .guess = guess},
        };
        return viewport.render();
    }
};

/// The texts of a game's roster header.
struct RosterWords {
    toolkit::Id header_id;
    std::string title;
    std::size_t members = 0;
    std::string_view members_are; ///< Follows the number of members: "online".
    std::string_view invitation;  ///< Replaces the number while the roster has the focus.
};

/// The panel around the roster's list, with a header and the filter input.
toolkit::Element roster_panel(OmbrivantelView&, RosterWords, toolkit::Element list, std::size_t people_shown);

template <class Person>
toolkit::Element roster_column(RosterList<Person> const& list, RosterWords words, Instant now)
{
    auto const* const roster = list.shown();
    auto const people_shown = roster && !roster->filter.empty() ? roster->people_shown() : 0;
    return roster_panel(*list.view, std::move(words), list.render(now), people_shown);
}

/// The click listener of a button that opens and closes an overlay. A click also takes the focus from the text inputs.
toolkit::Listener overlay_toggler(OmbrivantelView&, ShellOverlay);

} // namespace app
