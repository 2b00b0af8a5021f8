#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

// `path` lists the focused node and its ancestors, as far as they have a behaviour.

/// Takes a key through bindings and listeners in the order that `Event` describes. False if it is left for typing.
bool route_key(std::span<Node* const> path, Event);

/// Offers an action to the nodes of the path. False if none listens for it.
bool route_action(std::span<Node* const> path, std::string_view action);

} // namespace toolkit
