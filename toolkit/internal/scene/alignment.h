#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

/// The margins before and after a box on one axis.
struct Margins {
    float before = 0, after = 0;
    bool before_automatic = false, after_automatic = false;

    float sum() const { return before + after; }
    int automatic_count() const { return before_automatic + after_automatic; }
};

Margins margins_across(Node const&, float parent_width);
Margins margins_down(Node const&, float parent_width);

/// The node's own alignment, or else the alignment that its parent sets for all children.
Align alignment_of(Node const&);
Align as_alignment(Justify);

/// Where a box of `size` starts in `room`.
float aligned(float size, float room, Margins, Align);

} // namespace toolkit
