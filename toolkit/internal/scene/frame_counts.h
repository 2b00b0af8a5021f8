#pragma once

#include <cstddef>

namespace toolkit {

/// The amount of work done for one frame.
struct FrameCounts {
    size_t nodes = 0;
    size_t layouts = 0; ///< how often the children of a box were arranged
    size_t texts_shaped = 0;
};

} // namespace toolkit
