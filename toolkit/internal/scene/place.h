#pragma once

#include "toolkit/internal/scene/node.h"

#include <vector>

namespace toolkit {

/// Gives a laid-out subtree its bounds in the window. Also lays out absolute nodes and has lists build their items.
/// `origin` is the parent's corner; nodes with a behaviour are added to `regions`, back to front.
void place(Node&, Point origin, Rect clip, std::vector<Node*>& regions);

} // namespace toolkit
