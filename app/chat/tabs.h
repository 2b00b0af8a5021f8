#pragma once

#include "app/state/timing.h"
#include "system/find.h"
#include "toolkit/geometry.h"
#include "ui/patterns/tabs.h"

#include <algorithm>
#include <utility>

namespace app {

/// Identifies a tab. Never reused.
using TabId = std::uint64_t;

/// The closing animation of a tab. At its end, the game leaves the channel and removes the tab.
struct ClosingTab {
    static constexpr Duration length = 150ms;

    TabId tab_id;
    Instant started;
};

/// The animations and the drag state of a tab strip.
struct TabMotion {
    static constexpr Duration switch_time = 235ms;

    ui::TabStripState strip;
    ui::AnimationTable title_scrolls;
    std::optional<TabId> hovered;
    std::optional<ClosingTab> closing;
    std::optional<toolkit::Point> closed_at; ///< Where the pointer last closed a tab.
    std::optional<Instant> switched_at;

    bool is_closing(TabId tab) const { return closing && closing->tab_id == tab; }
    /// When the closing animation ends. The game's `Deadline` then calls `TabSet::finish_closing`.
    std::optional<Instant> closing_due() const
    {
        return closing ? std::optional(closing->started + ClosingTab::length) : std::nullopt;
    }

    /// Removes animations that have ended. Returns whether any is still running.
    bool settle(Instant now)
    {
        title_scrolls.prune(now);
        bool const switching = runs_on(switched_at, switch_time, now);
        return switching || closing || strip.running(now) || title_scrolls.running(now);
    }
};

/// A game's open channels in the order of their tabs. `Tab` needs a `tab_id`.
template <class Tab>
struct TabSet {
    std::vector<Tab> open;
    std::size_t selected = 0; ///< No tab is selected if this is past the end.
    TabId next_id = 0;
    TabMotion motion;

    // These functions return null if there is no such tab.
    Tab* shown() { return selected < open.size() ? &open[selected] : nullptr; }
    Tab const* shown() const { return selected < open.size() ? &open[selected] : nullptr; }
    Tab* with_id(TabId id) { return first_with(open, id, &Tab::tab_id); }

    std::size_t position_of(Tab const& tab) const { return &tab - open.data(); }

    /// Adds a tab at the end and gives it a new id.
    Tab& add(Tab tab)
    {
        motion.strip.cancel_drag();
        tab.tab_id = next_id++;
        return open.emplace_back(std::move(tab));
    }

    /// Returns whether the selection has changed.
    bool select(std::size_t position, Instant now)
    {
        if (position >= open.size() || position == selected)
            return false;
        selected = position;
        motion.switched_at = now;
        return true;
    }

    /// Moves a tab; the same tab stays selected. Returns whether the order has changed.
    bool move(ui::TabMove way)
    {
        if (way.from == way.to || std::max(way.from, way.to) >= open.size() || !shown())
            return false;
        auto const shown_id = shown()->tab_id;
        auto const from = open.begin() + way.from, to = open.begin() + way.to;
        if (from < to)
            std::rotate(from, from + 1, to + 1);
        else
            std::rotate(to, from, from + 1);
        selected = position_of(*with_id(shown_id));
        return true;
    }

    /// Removes and returns a tab. If it was selected, its right neighbour becomes selected, or else the left one.
    Tab take(std::size_t position)
    {
        auto taken = std::move(open[position]);
        open.erase(open.begin() + position);
        if (selected > 0 && (selected > position || selected == open.size()))
            --selected;
        motion.strip.cancel_drag();
        motion.title_scrolls.remove(taken.tab_id);
        return taken;
    }

    /// Ends the closing animation. Returns the position of the closed tab, for `take`, unless the tab has already been
    /// removed.
    std::optional<std::size_t> finish_closing(Instant now)
    {
        auto const* const tab = with_id(std::exchange(motion.closing, {}).value().tab_id);
        if (!tab)
            return std::nullopt;
        motion.switched_at = now;
        return position_of(*tab);
    }
};

} // namespace app
