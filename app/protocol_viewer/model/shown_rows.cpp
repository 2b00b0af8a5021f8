/*
 * Keeps the indices that a filtered list shows and steps a selection through them. slide_to and
 * replace both swap the indices, but only slide_to leaves a change behind, which change_at hands
 * out until its duration is over. take turns an index into a position, steps, and turns the result
 * back into an index.
 */
#include "app/protocol_viewer/model/shown_rows.h"

#include <algorithm>

namespace app::protocol_viewer {
namespace {

// A hidden row has no position: Up then starts from the end of the list and Down from its
// beginning.
std::size_t position_after(Step step, std::optional<std::size_t> position, std::size_t last)
{
    switch (step) {
    case Step::Up: return position ? std::max<std::size_t>(*position, 1) - 1 : last;
    case Step::Down: return position ? std::min(*position + 1, last) : 0;
    case Step::First: return 0;
    case Step::Last: break;
    }
    return last;
}

} // namespace

std::optional<std::size_t> ShownRows::position_of(std::size_t index) const
{
    auto const found = std::ranges::lower_bound(indices_, index);
    if (found == indices_.end() || *found != index)
        return std::nullopt;
    return found - indices_.begin();
}

ShownRows::Change const* ShownRows::change_at(Instant now) const
{
    return change_ && now - change_->started < change_->rows.duration() ? &*change_ : nullptr;
}

void ShownRows::slide_to(std::vector<ui::RowId> indices, Instant now)
{
    // Must be computed before replace(), which overwrites the old indices and drops the old
    // change.
    auto rows = ui::RowAnimation::between(indices_, indices);
    replace(std::move(indices));
    if (rows && !rows->is_reset)
        change_ = {std::move(*rows), now};
}

void ShownRows::replace(std::vector<ui::RowId> indices)
{
    indices_ = std::move(indices);
    change_.reset();
}

std::optional<std::size_t> ShownRows::take(Step step, std::size_t from)
{
    // Also keeps size() - 1 below from wrapping around.
    if (indices_.empty())
        return std::nullopt;
    auto const position = position_after(step, position_of(from), indices_.size() - 1);
    scroll->to_item(position);
    return indices_[position];
}

} // namespace app::protocol_viewer
