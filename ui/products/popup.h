#pragma once

#include "toolkit/element.h"

namespace ui {

/// The backdrop of a popup: dark fill, texture and a thin edge. It covers its parent; the content goes over it.
toolkit::Element popup_panel();

/// A box of this size that holds a `popup_panel`.
toolkit::Element tooltip_panel(float width, float height);

/// The offset of an opening tooltip from its resting place, and its opacity.
struct TooltipPose {
    float x = 0, y = 0, opacity = 1;
};

/// The pose at the linear progress `t` of a tooltip that slides in from `slide` pixels to the side.
TooltipPose tooltip_pose(float t, float slide);

/// Lets the element slide in, settle and fade in when it is first drawn. `rest` is the final left and top inset.
toolkit::Element tooltip_open_animation(toolkit::Element, toolkit::Id, toolkit::Point rest = {}, float slide = -8);

} // namespace ui
