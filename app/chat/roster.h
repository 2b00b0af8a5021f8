#pragma once

#include "app/state/timing.h"
#include "toolkit/scroll.h"
#include "ui/patterns/row_animation.h"

#include <algorithm>
#include <limits>
#include <variant>

namespace app {

/// The heading of a roster's section. Each game numbers its own sections.
struct RosterHeading {
    std::size_t count = 0;
    std::uint8_t section = 0;

    bool operator==(RosterHeading const&) const = default;
};

/// A channel's member list as shown. `Person` needs a `member_id`. The game filters and sorts the rows:
///
///     if (roster.take_filter(inputs.roster_filter->text()))
///         roster.show(rows_of(members, roster.filter), now);
template <class Person>
struct Roster {
    using Row = std::variant<RosterHeading, Person>;

    /// The animation of rows that enter or leave the list.
    struct Transition {
        Instant started;
        ui::RowAnimation rows;
        std::vector<Row> previous; ///< The old rows, for drawing rows that leave the list.
    };

    std::vector<Row> rows;
    std::string filter;
    std::optional<ui::RowId> selection; ///< The selected person's `member_id`.
    std::optional<Transition> transition;
    toolkit::Scroll scroll = toolkit::new_scroll();

    /// Identifies a row while the list changes.
    static ui::RowId id_of(Row const& row)
    {
        if (auto const* heading = std::get_if<RosterHeading>(&row))
            return std::numeric_limits<ui::RowId>::max() - heading->section;
        return std::get<Person>(row).member_id;
    }

    /// Stores the filter. Returns whether it has changed, in which case the caller rebuilds the rows.
    bool take_filter(std::string const& typed) { return std::exchange(filter, typed) != typed; }

    /// Replaces the rows with an animation. Clears the selection if the selected member is no longer listed.
    void show(std::vector<Row> new_rows, Instant now)
    {
        auto previous = std::exchange(rows, std::move(new_rows));
        auto const ids = ids_of(rows);
        if (selection && std::ranges::count(ids, *selection) == 0)
            selection.reset();
        if (auto animation = ui::RowAnimation::between(ids_of(previous), ids))
            transition = {now, std::move(*animation), std::move(previous)};
    }

    /// Removes a transition that has ended. Returns whether one is still running.
    bool settle(Instant now) { return transition && runs_on(transition, transition->rows.duration(), now); }

    std::size_t people_shown() const { return positions_of_people().size(); }
    bool is_selected(Person const& person) const { return selection == ui::RowId{person.member_id}; }

    /// Selects a person and scrolls there. `index` doesn't count headings, and is limited to the list.
    void select_at(std::ptrdiff_t index)
    {
        auto const positions = positions_of_people();
        if (positions.empty())
            return;
        auto const position = positions[std::clamp<std::ptrdiff_t>(index, 0, std::ssize(positions) - 1)];
        selection = id_of(rows[position]);
        scroll->to_item(position);
    }

    /// Without a selection, a step up selects the last person and a step down the first.
    void move_selection(std::ptrdiff_t step)
    {
        auto const positions = positions_of_people();
        auto const selected = std::ranges::find_if(
            positions, [this](std::size_t position) { return id_of(rows[position]) == selection; });
        if (selected != positions.end())
            select_at(selected - positions.begin() + step);
        else
            select_at(step < 0 ? std::ssize(positions) : 0);
    }

private:
    static std::vector<ui::RowId> ids_of(std::vector<Row> const& list)
    {
        std::vector<ui::RowId> ids(list.size());
        std::ranges::transform(list, ids.begin(), id_of);
        return ids;
    }

    std::vector<std::size_t> positions_of_people() const
    {
        std::vector<std::size_t> positions;
        for (std::size_t position = 0; position < rows.size(); ++position)
            if (std::holds_alternative<Person>(rows[position]))
                positions.push_back(position);
        return positions;
    }
};

} // namespace app
