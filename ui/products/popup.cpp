/*
 * Builds the layered backdrop of popups and tooltips, and opens a tooltip by adding the shrinking
 * offset from `tooltip_pose` to its resting point at each step.
 */
#include "ui/products/popup.h"

#include "ui/foundation/easing.h"
#include "ui/products/chrome_images.h"

#include <cmath>

namespace ui {

using namespace toolkit;

namespace {

constexpr Color backdrop_fill = rgba(0x01060dfc);
constexpr Color backdrop_edge = rgba(0x144c75e6);
constexpr float texture_opacity = 0.82f;

constexpr auto opening_time = 140ms, fading_time = 120ms;
constexpr float opening_drop = 3;
constexpr float opening_opacity = 0.12f;

} // namespace

Element popup_panel()
{
    auto const texture = image(chrome_images().tooltip_fill).full().opacity(texture_opacity);
    // The edge lies one pixel further in than the fill, so a rim of the fill stays visible around
    // it.
    return div()
        .cover()
        .child(div().absolute().inset(3).bg(backdrop_fill).child(texture))
        .child(div().absolute().inset(4).border(1, backdrop_edge));
}

Element tooltip_panel(float width, float height)
{
    return div().size(width, height).clip().child(popup_panel());
}

TooltipPose tooltip_pose(float t, float slide)
{
    float const way_left = 1 - ease_in_out_quad(t);
    // Multiplying by the float `t` first avoids a whole-number division, in which 140 / 120 would
    // be 1. Full opacity comes at t = 120 / 140, about 0.86, shortly before the movement ends.
    float const faded_in = std::min(t * opening_time.count() / fading_time.count(), 1.0f);
    return {slide * way_left, opening_drop * way_left, std::lerp(opening_opacity, 1.0f, faded_in)};
}

Element tooltip_open_animation(Element element, Id id, Point rest, float slide)
{
    return element.animate(id, {opening_time}, [rest, slide](Element tooltip, float t) {
        auto const pose = tooltip_pose(t, slide);
        tooltip.left(rest.x + pose.x).top(rest.y + pose.y).opacity(pose.opacity);
    });
}

} // namespace ui
