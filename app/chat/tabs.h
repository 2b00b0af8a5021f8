#pragma once

#include "app/state/timing.h"
#include "system/find.h"
#include "toolkit/geometry.h"
#include "ui/patterns/tabs.h"

#include <algorithm>
#include <utility>

namespace app {

/// Never used twice.
using TabId = std::uint64_t;

/// A tab that shrinks away. The game leaves and removes it when that has ended.
struct ClosingTab {
    static constexpr Duration length = 150ms;

    TabId tab_id;
    Instant started;
};

/// All that moves in a strip of tabs.
struct TabMotion {
    static constexpr Duration switch_time = 235ms;

    ui::TabStripState strip;
    ui::AnimationTable title_scrolls;
    std::optional<TabId> hovered;
    std::optional<ClosingTab> closing;
    std::optional<toolkit::Point> closed_at; ///< by the pointer
    std::optional<Instant> switched_at;

    bool is_closing(TabId tab) const { return closing && closing->tab_id == tab; }
    /// For one of the game's deadlines, which calls `TabSet::finish_closing`.
    std::optional<Instant> closing_due() const
    {
        return closing ? std::optional(closing->started + ClosingTab::length) : std::nullopt;
    }

    /// Forgets the motions that have ended. Answers whether any goes on.
    bool settle(Instant now)
    {
        title_scrolls.prune(now);
        bool const switching = runs_on(switched_at, switch_time, now);
        return switching || closing || strip.running(now) || title_scrolls.running(now);
    }
};

/// A game's open channels in the order of their tabs. Each has a `tab_id`.
template <class Tab>
struct TabSet {
    std::vector<Tab> open;
    std::size_t selected = 0; ///< Past the end, it selects nothing.
    TabId next_id = 0;
    TabMotion motion;

    // Each of these is null when there is no such tab.
    Tab* shown() { return selected < open.size() ? &open[selected] : nullptr; }
    Tab const* shown() const { return selected < open.size() ? &open[selected] : nullptr; }
    Tab* with_id(TabId id) { return first_with(open, id, &Tab::tab_id); }

    std::size_t position_of(Tab const& tab) const { return &tab - open.data(); }

    /// At the end, with an id of its own.
    Tab& add(Tab tab)
    {
        motion.strip.cancel_drag();
        tab.tab_id = next_id++;
        return open.emplace_back(std::move(tab));
    }

    /// Answers whether another tab is shown now.
    bool select(std::size_t position, Instant now)
    {
        if (position >= open.size() || position == selected)
            return false;
        selected = position;
        motion.switched_at = now;
        return true;
    }

    /// The selection stays on its tab. Answers whether the order has changed.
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

    /// The selection stays on its tab, or passes to the one that moves into its place.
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

    /// Ends the closing. Answers the position of the tab to `take`, unless it has gone meanwhile.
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
