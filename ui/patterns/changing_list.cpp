#include "ui/patterns/changing_list.h"

#include "ui/foundation/easing.h"
#include "ui/patterns/list_rows.h"

#include <algorithm>

namespace ui {

using namespace toolkit;

namespace {

Element empty_room(float height)
{
    return div().h(height).fixed();
}

} // namespace

Element ChangingList::watched(Element list) const
{
    return order ? order->watch(list) : list;
}

std::vector<RowPlace> ChangingList::kept_places() const
{
    // When the list must scroll to a certain row, the rows needn't stay in place.
    if (!order || scroll->wanted_item)
        return {};
    std::vector<RowPlace> rows(count);
    for (size_t index = 0; index < count; ++index)
        rows[index] = {id(index), row_height, index};
    auto places = order->arrange(std::move(rows));
    bool const as_they_are = places.size() == count && std::ranges::is_sorted(places, {}, &RowPlace::row);
    return as_they_are ? std::vector<RowPlace>() : places;
}

Element ChangingList::render() const
{
    auto const places = kept_places();
    if (places.empty())
        return watched(uniform_list(scroll, count, row_height + gap, row));
    auto const item = [places, row = row](size_t place) { return places[place].row ? row(*places[place].row) : div(); };
    return watched(uniform_list(scroll, places.size(), row_height + gap, item));
}

Element ChangingList::render(RowAnimation const& change, Instant started, Instant now) const
{
    // Only the list without animation can jump to a row or to the end. The animated one has just the rows in view.
    if (change.is_reset || scroll->wanted_item || scroll->wants_end || !kept_places().empty())
        return render();

    std::vector<RowId> ids(count);
    for (size_t index = 0; index < count; ++index)
        ids[index] = id(index);
    auto const rows = change.merged_rows(ids);
    auto const slot_of = [this, progress = eased_progress(started, now, change.duration())](AnimatedRow const& each) {
        return RowSlot{.phase = each.phase, .progress = progress, .row_height = row_height, .extra_height = gap};
    };

    float height = 0;
    for (auto const& each : rows)
        height += slot_of(each).height();
    // While the list shrinks, the scroll offset may lie past its end.
    float const view_top = std::clamp(-scroll->y, 0.0f, std::max(height - scroll->height, 0.0f));

    auto next = rows.begin();
    float top = 0;
    for (; next != rows.end() && top + slot_of(*next).height() < view_top; ++next)
        top += slot_of(*next).height();
    auto const list = watched(div().col().scroll(scroll).child(empty_room(top)));
    for (; next != rows.end() && top <= view_top + scroll->height; ++next) {
        auto const content = next->phase == RowPhase::Leaving ? leaving_row(next->index) : row(next->index);
        list.child(animated_list_row(content, slot_of(*next)));
        top += slot_of(*next).height();
    }
    return list.child(empty_room(std::max(height - top, 0.0f)));
}

} // namespace ui
