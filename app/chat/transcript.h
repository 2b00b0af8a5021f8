#pragma once

#include "app/state/timing.h"
#include "toolkit/scroll.h"
#include "ui/foundation/easing.h"
#include "ui/foundation/text_selection.h"

#include <memory>
#include <utility>
#include <vector>

namespace app {

/// Identifies a transcript entry and its row. Doesn't change when older entries are dropped.
using EntryNumber = std::uint64_t;

/// The fade-in of a transcript's newest line.
struct Arrival {
    static constexpr Duration length = 350ms;

    EntryNumber entry;
    Instant started;
};

/// The lines of a channel, with their scroll position and text selection.
template <class Entry>
struct Transcript {
    static constexpr std::size_t max_entries = 2000;
    static constexpr std::ptrdiff_t entries_dropped_at_once = 500;

    std::vector<Entry> entries;
    EntryNumber dropped = 0; ///< How many old entries were dropped.
    std::optional<Arrival> arrival;
    toolkit::Scroll scroll = toolkit::new_scroll();
    std::shared_ptr<ui::TranscriptSelection> selection = std::make_shared<ui::TranscriptSelection>();
    /// Set to scroll to the newest entry with the next frame, or after the drag if the user is selecting text.
    bool wants_end = false;

    EntryNumber number_at(std::size_t index) const { return dropped + index; }

    /// Returns null if the entry has been dropped.
    Entry* entry(EntryNumber number)
    {
        return number >= dropped && number - dropped < entries.size() ? &entries[number - dropped] : nullptr;
    }

    /// Adds an entry to a transcript that isn't in view. Drops the oldest entries if the transcript is full.
    EntryNumber append(Entry newest)
    {
        if (entries.size() >= max_entries) {
            entries.erase(entries.begin(), entries.begin() + entries_dropped_at_once);
            dropped += entries_dropped_at_once;
        }
        entries.push_back(std::move(newest));
        return number_at(entries.size() - 1);
    }

    /// Adds an entry to the transcript in view. The entry fades in, and a transcript scrolled to the end stays there.
    void append_in_view(Entry newest, Instant now)
    {
        constexpr float near_the_end = 6; // pixels
        arrival = {append(std::move(newest)), now};
        if (scroll->max_y + scroll->y <= near_the_end)
            scroll->to_end();
    }

    /// The opacity of an entry, which may be fading in. `length` must not exceed `Arrival::length`.
    float opacity_of(EntryNumber number, Instant now, Duration length = Arrival::length) const
    {
        return arrival && arrival->entry == number ? ui::eased_progress(arrival->started, now, length) : 1;
    }

    /// Scrolls to the end if wanted, and removes a fade-in that has ended. Returns whether a fade-in is still running.
    bool settle(Instant now)
    {
        if (!selection->dragging && std::exchange(wants_end, false))
            scroll->to_end();
        return runs_on(arrival, Arrival::length, now);
    }

    /// The entries' texts for the clipboard. `text_of` returns none for an entry without a row.
    std::vector<ui::RowText> row_texts(auto const& text_of) const
    {
        std::vector<ui::RowText> rows;
        for (std::size_t index = 0; index < entries.size(); ++index)
            if (std::optional<std::string> text = text_of(entries[index]))
                rows.push_back({number_at(index), std::move(*text)});
        return rows;
    }
};

/// Removes animations of a channel's `roster` and `transcript` that have ended. Returns whether any is still running.
bool settle_channel(auto& channel, Instant now)
{
    bool const sliding = channel.roster.settle(now);
    return channel.transcript.settle(now) || sliding;
}

} // namespace app
