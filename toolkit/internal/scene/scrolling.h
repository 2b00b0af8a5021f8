#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

/// Where an item lies in the content of a scrolling box.
struct Extent {
    float top = 0, height = 0;
};

/// The size of the visible part of the content: everything within the border of the box.
Size view_size(Node const&);

/// How far the content must be scrolled to reveal `item`, if it is scrolled by `scrolled` now.
float revealing(Extent item, Reveal, float scrolled, float view_height);

/// Updates the sizes after a layout, then scrolls as the application has requested. `wanted` is where the `wanted_item`
/// lies.
void settle(ScrollState&, Size view, Size content, std::optional<Extent> wanted);

/// Scrolls a box by this distance. Returns false if the box can't scroll in that direction.
bool scroll_by(ScrollState&, Axes, float dx, float dy);

} // namespace toolkit
