/*
 * Compares two versions of a list by row id and turns the difference into rows to draw.
 * `RowDiff::between` compares the lists in both directions and gives up if the shared ids do not
 * agree. `RowAnimation::between` turns the positions it finds into sets of ids, or into a reset.
 * `merged_rows` then starts from the old list and inserts the entering rows, so it needs the same
 * current list that the animation was made for.
 */
#include "ui/patterns/row_animation.h"

#include <algorithm>
#include <unordered_map>

namespace ui {
namespace {

constexpr size_t most_animated_rows = 24;

struct Comparison {
    std::vector<RowId> shared;
    std::vector<size_t> own_positions;
};

/// Splits a list into the ids that the other list has too, and the positions of all other rows.
Comparison compare(std::span<RowId const> list, std::span<RowId const> other)
{
    std::unordered_set<RowId> const in_other(other.begin(), other.end());
    Comparison result;
    for (size_t position = 0; position < list.size(); ++position) {
        if (in_other.contains(list[position]))
            result.shared.push_back(list[position]);
        else
            result.own_positions.push_back(position);
    }
    return result;
}

std::unordered_set<RowId> ids_at(std::span<RowId const> list, std::span<size_t const> positions)
{
    std::unordered_set<RowId> ids;
    for (size_t const position : positions)
        ids.insert(list[position]);
    return ids;
}

/// The rows from before the change that are still drawn.
std::vector<AnimatedRow> old_rows(RowAnimation const& animation, std::span<RowId const> current)
{
    std::unordered_map<RowId, size_t> current_index;
    for (size_t index = 0; index < current.size(); ++index)
        current_index.emplace(current[index], index);

    std::vector<AnimatedRow> rows;
    // Going through the old list in its old order is what keeps a leaving row where it stood. An
    // id that is neither leaving nor in `current` is dropped.
    for (size_t index = 0; index < animation.entries.size(); ++index) {
        RowId const id = animation.entries[index];
        if (animation.leaving.contains(id))
            rows.push_back({id, RowPhase::Leaving, index});
        else if (auto const found = current_index.find(id); found != current_index.end())
            rows.push_back({id, RowPhase::Static, found->second});
    }
    return rows;
}

} // namespace

std::optional<RowDiff> RowDiff::between(std::span<RowId const> previous, std::span<RowId const> current)
{
    auto before = compare(previous, current);
    auto after = compare(current, previous);
    // The shared ids stand in the order of their own list, so {1, 2} and {2, 1} differ here.
    // Repeated ids count too: {1, 1} against {1} compares two shared ids with one, and also gives
    // none.
    if (before.shared != after.shared)
        return std::nullopt;
    return RowDiff{.leaving = std::move(before.own_positions), .entering = std::move(after.own_positions)};
}

std::optional<RowAnimation> RowAnimation::between(std::span<RowId const> previous, std::span<RowId const> current)
{
    if (std::ranges::equal(previous, current))
        return std::nullopt;
    auto const diff = RowDiff::between(previous, current);
    if (!diff || diff->leaving.size() + diff->entering.size() > most_animated_rows)
        return reset();
    return RowAnimation{.entries = {previous.begin(), previous.end()},
                        .entering = ids_at(current, diff->entering),
                        .leaving = ids_at(previous, diff->leaving)};
}

std::vector<AnimatedRow> RowAnimation::merged_rows(std::span<RowId const> current) const
{
    std::vector<AnimatedRow> rows;
    if (is_reset) {
        for (size_t index = 0; index < current.size(); ++index)
            rows.push_back({current[index], RowPhase::Static, index});
        return rows;
    }

    rows = old_rows(*this, current);
    auto const enters = [this](RowId id) { return entering.contains(id); };
    for (size_t index = 0; index < current.size(); ++index) {
        if (!enters(current[index]))
            continue;
        // An entering row goes directly before the next row that is not entering, and thus after
        // any leaving rows in that gap. From {1, 2, 3} to {1, 9, 3}, the rows start as 1, -2, 3,
        // and 9 is put before 3. Neighbours that enter together share this successor, so inserting
        // them one by one keeps their order. Without a successor the row goes to the end.
        auto const successor = std::find_if_not(current.begin() + index, current.end(), enters);
        auto const place =
            successor == current.end() ? rows.end() : std::ranges::find(rows, *successor, &AnimatedRow::id);
        rows.insert(place, {current[index], RowPhase::Entering, index});
    }
    return rows;
}

} // namespace ui
