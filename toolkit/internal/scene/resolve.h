#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

/// Gives a subtree its keys and inherited text styles and runs its animators. `position` distinguishes a node without
/// an id from its siblings.
void resolve(Node&, uint64_t position);

uint64_t join_key(uint64_t key, uint64_t number);
uint64_t join_key(uint64_t key, Id);

} // namespace toolkit
