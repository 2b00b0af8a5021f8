#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

/// Calls the node's listeners for this type of event and phase, and asks for a frame if there were any.
void tell(Node const&, Event&, EventListener::Phase);

/// Sends an event to nodes that are listed front to back: first in reverse order to their `capture` listeners, then in
/// order to the others, until a listener stops it. Returns how many nodes the second pass reached.
size_t propagate(std::span<Node* const>, Event&);

} // namespace toolkit
