#include "ui/patterns/list_rows.h"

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
    if (slot.phase == RowPhase::Entering)
        row.top(-entering_drop * (1 - slot.progress));
    if (slot.phase == RowPhase::Leaving)
        row.left(-leaving_slide * slot.progress);
    return slot_of_height(slot.height()).opacity(slot.opacity).child(row.opacity(slot.presence()));
}

} // namespace ui
