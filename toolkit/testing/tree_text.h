#pragma once

#include "toolkit/internal/scene/node.h"

#include <vector>

namespace toolkit {

/// The node and its descendants, each before its children.
std::vector<Node const*> subtree(Node const&);

/// The texts of a subtree, joined by " | ".
std::string read_texts(Node const&);

/// One line for each node: its kind, id, text and what it listens to.
std::string print_tree(Node const&);

std::string print_id(Id);

} // namespace toolkit
