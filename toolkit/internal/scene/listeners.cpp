/*
 * Delivers an event to the listeners of one node or of a list of nodes. All calls share one event
 * object, so a listener that sets `stopped` ends the passes in `propagate`.
 */
#include "toolkit/internal/scene/listeners.h"

#include "toolkit/internal/scene/scene.h"

namespace toolkit {

void tell(Node const& node, Event& event, EventListener::Phase phase)
{
    for (EventListener const& listener : node.behaviour->listeners) {
        // A listener without a button accepts any button.
        bool const other_button = listener.button != Button::None && listener.button != event.button;
        if (listener.type != event.type || listener.phase != phase || other_button)
            continue;
        event.window = &Scene::current();
        event.bounds = node.bounds;
        event.inside = node.hovered;
        event.slipped = node.slipped;
        if (node.content && event.type != Event::Key)
            node.content->locate(node, event);
        listener.call(event);
        Scene::current().request_frame();
    }
}

size_t propagate(std::span<Node* const> nodes, Event& event)
{
    for (size_t index = nodes.size(); index > 0 && !event.stopped; --index)
        tell(*nodes[index - 1], event, EventListener::Phase::Capture);
    size_t reached = 0;
    while (reached < nodes.size() && !event.stopped)
        tell(*nodes[reached++], event, EventListener::Phase::Inside);
    // Includes the node that stopped the event, but is 0 if a capture listener stopped it.
    return reached;
}

} // namespace toolkit
