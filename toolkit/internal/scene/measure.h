#pragma once

#include "toolkit/internal/scene/node.h"

#include <limits>

namespace toolkit {

// The layout first finds the widths, from the content alone, and then the heights from the widths.

/// A length in pixels; none if it is automatic, or a percentage of an unknown `whole`.
std::optional<float> in_pixels(Length, std::optional<float> whole = {});

/// The margins in pixels, with automatic ones as 0. Percentages are of the parent's width on all sides.
Edges margins(Node const&, float parent_width);

/// What `min_w` and `max_w`, or `min_h` and `max_h`, allow. The minimum wins.
struct Limits {
    float least = 0, most = std::numeric_limits<float>::infinity();

    float operator()(float size) const { return std::max(least, std::min(size, most)); }
};

Limits width_limits(Node const&, std::optional<float> parent_width);
Limits height_limits(Node const&, std::optional<float> parent_height);

/// The width at which nothing inside needs to wrap, and the width below which the content would overflow.
float widest(Node&);
float narrowest(Node&);

/// The node's own width if it has one, else the width of its content, limited to `available` if possible.
float fitting_width(Node&, float available, float parent_width);

} // namespace toolkit
