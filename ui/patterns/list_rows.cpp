/*
 * Draws one list row inside a clipping frame whose height follows the slot's presence, while the
 * row itself shifts and fades within it.
 */
#include "ui/patterns/list_rows.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float entering_drop = 10;
constexpr float leaving_slide = 18;

} // namespace

Element animated_list_row(Element content, RowSlot slot)
{
    auto const row = div().size(pct(100), slot.row_height).child(content);
    // At a progress of 0.25 an entering row stands 7.5 above its place, and at 1 exactly in it.
    if (slot.phase == RowPhase::Entering)
        row.top(-entering_drop * (1 - slot.progress));
    if (slot.phase == RowPhase::Leaving)
        row.left(-leaving_slide * slot.progress);
    auto const frame = div().size(pct(100), slot.height()).fixed().clip();
    return frame.opacity(slot.opacity).child(row.opacity(slot.presence()));
}

} // namespace ui
