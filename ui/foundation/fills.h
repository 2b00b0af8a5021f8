#pragma once

#include "toolkit/canvas.h"

namespace ui {

/// How strongly a colour covers a box: evenly, or changing from its top to its bottom.
struct Fill {
    constexpr Fill(float opacity) : top(opacity), bottom(opacity) {}
    constexpr Fill(float top_opacity, float bottom_opacity) : top(top_opacity), bottom(bottom_opacity) {}

    float top, bottom;
};

/// A background of one colour. Opacities are cut, not rounded, to their byte: 0.18 gives 45.
constexpr toolkit::Gradient rgb_background(toolkit::Color color, Fill fill)
{
    auto const at = [color](float opacity) {
        auto const alpha = static_cast<uint32_t>(std::clamp(opacity * 255, 0.0f, 255.0f));
        return toolkit::rgba(color.with_alpha(0).rgba | alpha);
    };
    return {.angle = 180, .from = at(fill.top), .to = at(fill.bottom)};
}

/// Strokes the first part of a check box's tick, all of it at a `progress` of 1.
void paint_check_mark(toolkit::Painter&, toolkit::Rect bounds, float progress, toolkit::Color);

} // namespace ui
