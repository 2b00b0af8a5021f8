#pragma once

#include <cstddef>

namespace toolkit {

/// What a frame cost.
struct FrameCounts {
    size_t nodes = 0;
    size_t layouts = 0; ///< how often the children of a box were arranged
    size_t texts_shaped = 0;
};

} // namespace toolkit
