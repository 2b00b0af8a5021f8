/*
 * Wraps list rows in clipped slots of fixed height, which open and close as rows come and go.
 */
#include "ui/products/list_rows.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float entering_drop = 10;
constexpr float leaving_slide = 18;

Element slot_of_height(float height)
{
    return div().size(pct(100), height).fixed().clip();
}

} // namespace

Element bar_row(Element content)
{
    return slot_of_height(bar_row_height).child(content);
}

Element animated_list_row(Element content, RowSlot slot)
{
    auto const row = div().size(pct(100), slot.row_height).child(content);
    float presence = 1;
    // At progress 0.25 the row sits 7.5 above its place with a presence of 0.25.
    if (slot.phase == RowPhase::Entering) {
        presence = slot.progress;
        row.top(-entering_drop * (1 - slot.progress));
    } else if (slot.phase == RowPhase::Leaving) {
        presence = 1 - slot.progress;
        row.left(-leaving_slide * slot.progress);
    }
    // Only the slot shrinks; the row inside keeps its full height and is clipped, not squashed.
    // The slot's own opacity multiplies with the row's fade.
    return slot_of_height((slot.row_height + slot.extra_height) * presence)
        .opacity(slot.opacity)
        .child(row.opacity(presence));
}

} // namespace ui
