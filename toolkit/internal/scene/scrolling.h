#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

/// Where an item lies in the content of a scrolling box.
struct Stretch {
    float top = 0, height = 0;
};

/// What a scrolling box shows of its content: all within its border.
Size view_size(Node const&);

/// How far the content must be scrolled to reveal `item`, if it is scrolled by `scrolled` now.
float revealing(Stretch item, Reveal, float scrolled, float view_height);

/// Brings the state up to date with a layout and grants its requests. `wanted` is where its wanted item lies.
void settle(ScrollState&, Size view, Size content, std::optional<Stretch> wanted);

/// Turns the wheel over a box. False if the box has nothing to scroll that way.
bool scroll_by(ScrollState&, Axes, float dx, float dy);

} // namespace toolkit
