#pragma once

#include "toolkit/element.h"

namespace ui {

/// The backdrop of a popup: dark fill, texture and a thin edge. It covers its parent; the content goes over it.
toolkit::Element popup_panel();

/// A box of this size that holds a `popup_panel`.
toolkit::Element tooltip_panel(float width, float height);

/// Where an opening tooltip is, from its place of rest, and how well it shows.
struct TooltipPose {
    float x = 0, y = 0, opacity = 1;
};

/// At the linear progress `t`, for a tooltip that comes in from `slide` pixels to the side.
TooltipPose tooltip_pose(float t, float slide);

/// Lets the element slide in, settle and fade in when it is first drawn. It comes to rest with the insets `rest`.
toolkit::Element tooltip_open_animation(toolkit::Element, toolkit::Id, toolkit::Point rest = {}, float slide = -8);

} // namespace ui
