/*
 * Links the nodes of a frame into a tree and answers simple questions about a single node. A
 * behaviour is created only when `behave` is first called, which also makes the node visible to
 * hit tests.
 */
#include "toolkit/internal/scene/node.h"

#include <cassert>

namespace toolkit {

bool Behaviour::hears(Event::Type type, EventListener::Phase phase) const
{
    return std::ranges::any_of(listeners, [=](auto const& each) { return each.type == type && each.phase == phase; });
}

// The fallback for content that cannot tell where a range of its text lies: the whole box.
Rect Content::text_bounds(Node const& node, size_t, size_t) const
{
    return node.bounds;
}

void Node::append(Node& child)
{
    assert(!child.parent && "an element can have only one parent");
    // `last_child` saves a walk along the siblings, and the order of appending is the order of the
    // list.
    child.parent = this;
    (last_child ? last_child->next : first_child) = &child;
    last_child = &child;
}

Behaviour& Node::behave()
{
    if (!behaviour)
        behaviour = frame_new<Behaviour>();
    return *behaviour;
}

Edges Node::surround() const
{
    Edges const &border = outline.border, &padding = arrangement.padding;
    return {border.top + padding.top, border.right + padding.right, border.bottom + padding.bottom,
            border.left + padding.left};
}

Element element_with(Content& content)
{
    Element const element = div();
    element.node()->content = &content;
    return element;
}

} // namespace toolkit
