#pragma once

#include "toolkit/geometry.h"

#include <initializer_list>
#include <vector>

namespace toolkit {

/// An outline for `Painter::stroke` and `fill`. Its curves become straight pieces, short enough for an icon.
class Path {
public:
    /// Straight lines through at least one point.
    Path(std::initializer_list<Point> corners) : points_(corners) {}
    static Path circle(Point centre, float radius);

    /// Appends a cubic Bézier curve.
    Path& cubic_to(Point first_control, Point second_control, Point end);

    /// Returns the points, scaled and then shifted by `origin`.
    std::vector<Point> placed(Point origin, float scale = 1) const;

private:
    std::vector<Point> points_;
};

} // namespace toolkit
