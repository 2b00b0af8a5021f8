#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

/// Calls the node's listeners for this type of event and phase, and asks for a frame if there were any.
void tell(Node const&, Event&, EventListener::Phase);

/// Sends an event along nodes that are listed front to back: first backwards to their capturing listeners, then
/// forwards to the others, until it is stopped. Answers how many of the nodes the second pass reached.
size_t propagate(std::span<Node* const>, Event&);

} // namespace toolkit
