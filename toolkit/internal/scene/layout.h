#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

/// Gives a node this size and arranges the children in its flow by flexbox. Does nothing if the size is unchanged.
void lay_out(Node&, Size);

/// The height that the node's content takes at this width, whatever height the node asks for.
float natural_height(Node&, float width);

/// Sizes and positions an absolute node in its parent, which has been laid out.
void lay_out_absolute(Node&);

} // namespace toolkit
