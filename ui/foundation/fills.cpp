/*
 * Paints a check mark as one line of two strokes, cut off at a length in proportion to the
 * progress. The tick's points are fixed offsets from the upper left corner of the bounds, whose
 * size is not used.
 */
#include "ui/foundation/fills.h"

#include <cmath>

namespace ui {

using namespace toolkit;

namespace {

constexpr Point tick_start{2.5f, 6.5f}, tick_corner{5.5f, 9.5f}, tick_end{10.5f, 3.5f};
constexpr float tick_width = 2;
constexpr float least_visible_progress = 0.02f;

float distance(Point from, Point to)
{
    return std::hypot(to.x - from.x, to.y - from.y);
}

/// The point at a distance of `way` from `from` on the line to `to`, or `to` if that is nearer.
Point along(Point from, Point to, float way)
{
    // The two points must differ, or this divides by zero.
    float const share = std::min(way / distance(from, to), 1.0f);
    return {std::lerp(from.x, to.x, share), std::lerp(from.y, to.y, share)};
}

} // namespace

void paint_check_mark(Painter& painter, Rect bounds, float progress, Color color)
{
    if (progress <= least_visible_progress)
        return;
    float const down_stroke = distance(tick_start, tick_corner);
    // The strokes are about 4.2 and 7.8 pixels long, so a progress of 0.5 draws 6 pixels and ends
    // 1.8 past the corner.
    float const drawn = progress * (down_stroke + distance(tick_corner, tick_end));

    std::vector<Point> points{tick_start, along(tick_start, tick_corner, drawn)};
    if (drawn > down_stroke)
        points.push_back(along(tick_corner, tick_end, drawn - down_stroke));
    for (auto& point : points)
        point = {bounds.x + point.x, bounds.y + point.y};
    painter.stroke(points, tick_width, color);
}

} // namespace ui
