/*
 * Builds paths as plain lists of points: circles and cubic curves become short straight pieces as
 * they are added. placed() then scales the points and moves them to where they are drawn.
 */
#include "toolkit/path.h"

#include <cmath>
#include <numbers>

namespace toolkit {
namespace {

constexpr int circle_corners = 28, curve_pieces = 12;

Point between(Point from, Point to, float t)
{
    return {std::lerp(from.x, to.x, t), std::lerp(from.y, to.y, t)};
}

} // namespace

Path Path::circle(Point centre, float radius)
{
    // The first point is the one at angle 0. The last point doesn't repeat it, so whoever draws
    // the circle has to close it.
    Path path{{centre.x + radius, centre.y}};
    for (int corner = 1; corner < circle_corners; ++corner) {
        float const angle = 2 * std::numbers::pi_v<float> * static_cast<float>(corner) / circle_corners;
        path.points_.push_back({centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle)});
    }
    return path;
}

Path& Path::cubic_to(Point first_control, Point second_control, Point end)
{
    // Copied, since push_back may move the points. The path must already hold one.
    Point const start = points_.back();
    for (int piece = 1; piece <= curve_pieces; ++piece) {
        float const t = static_cast<float>(piece) / curve_pieces;
        Point const a = between(start, first_control, t), b = between(first_control, second_control, t),
                    c = between(second_control, end, t);
        // Repeated interpolation gives the point of the curve at t. The last piece has t = 1 and
        // lands on `end`.
        points_.push_back(between(between(a, b, t), between(b, c, t), t));
    }
    return *this;
}

std::vector<Point> Path::placed(Point origin, float scale) const
{
    auto points = points_;
    for (Point& point : points)
        point = {origin.x + scale * point.x, origin.y + scale * point.y};
    return points;
}

} // namespace toolkit
