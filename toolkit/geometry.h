/*
 * Plain value types for layout arithmetic: positions, sizes, boxes, and lengths that may depend on
 * a parent. A box stores its upper left corner and its extent, and its far edges are computed from
 * these on demand. Results aren't clamped, so insets and intersections can have negative extents,
 * which `empty` also reports as empty.
 */
#pragma once

#include <algorithm>
#include <cstdint>

namespace toolkit {

// All lengths are logical pixels, counted from the window's upper left corner.

struct Point {
    float x = 0, y = 0;
    bool operator==(Point const&) const = default;
};

struct Size {
    float w = 0, h = 0;
    bool operator==(Size const&) const = default;
};

/// One value for each side of a box.
struct Edges {
    float top = 0, right = 0, bottom = 0, left = 0;

    constexpr float across() const { return left + right; }
    constexpr float down() const { return top + bottom; }
    bool operator==(Edges const&) const = default;
};

struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    constexpr float right() const { return x + w; }
    constexpr float bottom() const { return y + h; }
    constexpr Point center() const { return {x + w / 2, y + h / 2}; }
    constexpr bool empty() const { return w <= 0 || h <= 0; }
    // The left and top edges belong to the box, the right and bottom edges don't. So a point on
    // the edge shared by two adjacent boxes is in just one of them.
    constexpr bool contains(Point p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }
    constexpr Rect inset(Edges by) const { return {x + by.left, y + by.top, w - by.across(), h - by.down()}; }
    constexpr Rect inset(float by) const { return inset({by, by, by, by}); }
    constexpr Rect intersection(Rect other) const
    {
        // Boxes that don't meet give a negative extent: x = 0, w = 10 and x = 15, w = 5 give left
        // = 15 and a width of 10 - 15 = -5.
        float const left = std::max(x, other.x), top = std::max(y, other.y);
        return {left, top, std::min(right(), other.right()) - left, std::min(bottom(), other.bottom()) - top};
    }
    bool operator==(Rect const&) const = default;
};

/// A size, margin or inset: a plain number of pixels, `pct(50)` of the parent, or `automatic`.
struct Length {
    enum class Unit : uint8_t { Automatic, Pixels, Percent };

    constexpr Length() = default;
    // Not explicit, so that a plain number can be passed where a length is expected.
    constexpr Length(float amount, Unit of = Unit::Pixels) : value(amount), unit(of) {}
    constexpr bool is_automatic() const { return unit == Unit::Automatic; }

    float value = 0;
    Unit unit = Unit::Automatic;
};

inline constexpr Length automatic;

constexpr Length pct(float percent)
{
    return {percent, Length::Unit::Percent};
}

enum class Align : uint8_t { Start, Center, End, Stretch, Baseline };
enum class Justify : uint8_t { Start, Center, End, Between };

} // namespace toolkit
