#pragma once

#include "toolkit/internal/scene/node.h"

namespace toolkit {

// `path` lists the focused node and its ancestors, without nodes that have no behaviour.

/// Offers a key to bindings and listeners in the order described at `Event`. False if it is left for typing.
bool route_key(std::span<Node* const> path, Event);

/// Offers an action to the nodes of the path. Returns false if no node listens for the action.
bool route_action(std::span<Node* const> path, std::string_view action);

} // namespace toolkit
