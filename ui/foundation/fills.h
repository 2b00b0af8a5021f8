#pragma once

#include "toolkit/canvas.h"

namespace ui {

/// The opacity of a background colour: even, or changing from the top of the box to its bottom.
struct Fill {
    constexpr Fill(float opacity) : top(opacity), bottom(opacity) {}
    constexpr Fill(float top_opacity, float bottom_opacity) : top(top_opacity), bottom(bottom_opacity) {}

    float top, bottom;
};

/// A background of one colour. Opacities are truncated to a byte, not rounded: 0.18 gives 45.
constexpr toolkit::Gradient rgb_background(toolkit::Color color, Fill fill)
{
    auto const at = [color](float opacity) {
        auto const alpha = static_cast<uint32_t>(std::clamp(opacity * 255, 0.0f, 255.0f));
        return toolkit::rgba(color.with_alpha(0).rgba | alpha);
    };
    return {.angle = 180, .from = at(fill.top), .to = at(fill.bottom)};
}

/// Strokes a check mark from its left end. `progress` is the part that is drawn, from 0 to 1.
void paint_check_mark(toolkit::Painter&, toolkit::Rect bounds, float progress, toolkit::Color);

} // namespace ui
