#pragma once

#include "toolkit/element.h"
#include "ui/patterns/row_animation.h"

namespace ui {

inline constexpr float bar_row_height = 41;

struct RowSlot {
    RowPhase phase = RowPhase::Static;
    float progress = 1;
    float opacity = 1; ///< of the whole slot
    float row_height = bar_row_height;
    float extra_height = 0; ///< free room below the row

    /// How far the row has slid in, from 0 to 1.
    float presence() const
    {
        return phase == RowPhase::Static ? 1 : phase == RowPhase::Entering ? progress : 1 - progress;
    }
    float height() const { return (row_height + extra_height) * presence(); }
};

/// A row that slides in or out while its slot opens or closes, so that the rows below move smoothly.
toolkit::Element animated_list_row(toolkit::Element content, RowSlot);

} // namespace ui
