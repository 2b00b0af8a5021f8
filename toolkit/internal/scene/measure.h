#pragma once

#include "toolkit/internal/scene/node.h"

#include <limits>

namespace toolkit {

// Widths come first in the layout: they follow from the content alone, and heights then follow from them.

/// A length in pixels; none if it is automatic or a share of something unknown.
std::optional<float> in_pixels(Length, std::optional<float> whole = {});

/// With automatic margins as 0. Percentages are of the parent's width on all sides.
Edges margins(Node const&, float parent_width);

/// What `min_w` and `max_w`, or `min_h` and `max_h`, allow. The minimum wins.
struct Limits {
    float least = 0, most = std::numeric_limits<float>::infinity();

    float operator()(float size) const { return std::max(least, std::min(size, most)); }
};

Limits width_limits(Node const&, std::optional<float> parent_width);
Limits height_limits(Node const&, std::optional<float> parent_height);

/// The width at which nothing inside needs to wrap, and the one below which something would stick out.
float widest(Node&);
float narrowest(Node&);

/// Its own width if it has one, else as wide as its content within `available`.
float fitting_width(Node&, float available, float parent_width);

} // namespace toolkit
