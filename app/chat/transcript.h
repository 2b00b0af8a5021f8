#pragma once

#include "app/state/timing.h"
#include "toolkit/scroll.h"
#include "ui/foundation/easing.h"
#include "ui/foundation/text_selection.h"

#include <memory>
#include <vector>

namespace app {

/// Stays with a transcript entry when older ones are dropped. It is the key of the entry's row.
using EntryNumber = std::uint64_t;

/// The newest line of a transcript, fading in.
struct Arrival {
    static constexpr Duration length = 350ms;

    EntryNumber entry;
    Instant started;
};

/// What was said in a channel, how far it is scrolled and what is selected of it.
template <class Entry>
struct Transcript {
    static constexpr std::size_t max_entries = 2000;
    static constexpr std::ptrdiff_t entries_dropped_at_once = 500;

    std::vector<Entry> entries;
    EntryNumber dropped = 0; ///< Hence the number of the first entry.
    std::optional<Arrival> arrival;
    toolkit::Scroll scroll = toolkit::new_scroll();
    std::shared_ptr<ui::TranscriptSelection> selection = std::make_shared<ui::TranscriptSelection>();

    EntryNumber number_at(std::size_t index) const { return dropped + index; }

    /// Null for one that has been dropped.
    Entry* entry(EntryNumber number)
    {
        return number >= dropped && number - dropped < entries.size() ? &entries[number - dropped] : nullptr;
    }

    /// For a transcript that is out of sight. Makes room first if it is full.
    EntryNumber append(Entry newest)
    {
        if (entries.size() >= max_entries) {
            entries.erase(entries.begin(), entries.begin() + entries_dropped_at_once);
            dropped += entries_dropped_at_once;
        }
        entries.push_back(std::move(newest));
        return number_at(entries.size() - 1);
    }

    /// For the one that is shown: the entry fades in, and a view that was at the end stays there.
    void append_in_view(Entry newest, Instant now)
    {
        constexpr float near_the_end = 6; // pixels
        arrival = {append(std::move(newest)), now};
        if (scroll->max_y + scroll->y <= near_the_end)
            scroll->to_end();
    }

    /// How far an entry has faded in, which takes no longer than `Arrival::length`.
    float opacity_of(EntryNumber number, Instant now, Duration length = Arrival::length) const
    {
        return arrival && arrival->entry == number ? ui::eased_progress(arrival->started, now, length) : 1;
    }

    /// Forgets an arrival that has ended. Answers whether one goes on.
    bool settle(Instant now) { return runs_on(arrival, Arrival::length, now); }

    /// The entries as they are copied. `text_of` gives an entry's text, or none for one that has no row.
    std::vector<ui::RowText> row_texts(auto const& text_of) const
    {
        std::vector<ui::RowText> rows;
        for (std::size_t index = 0; index < entries.size(); ++index)
            if (std::optional<std::string> text = text_of(entries[index]))
                rows.push_back({number_at(index), std::move(*text)});
        return rows;
    }
};

/// Forgets the motions of a channel's `roster` and `transcript` that have ended. Answers whether any goes on.
bool settle_channel(auto& channel, Instant now)
{
    bool const sliding = channel.roster.settle(now);
    return channel.transcript.settle(now) || sliding;
}

} // namespace app
