/*
 * Decides what a key does. `route_key` tries bindings without a context, then the listeners on the
 * path, then bindings for the contexts around the focus, and last a click on a focused button; the
 * first step that handles the key ends the search. `route_action` runs the nearest listener for a
 * named action.
 */
#include "toolkit/internal/scene/keyboard.h"

#include "toolkit/internal/desktop/application_state.h"
#include "toolkit/internal/scene/keystroke.h"
#include "toolkit/internal/scene/listeners.h"
#include "toolkit/internal/scene/scene.h"

namespace toolkit {
namespace {

bool perform_binding(Event const& event, std::string_view context)
{
    auto const& bindings = application_state().bindings;
    // The newest binding comes first. If `perform_in` returns false for it, older bindings for the
    // same keys get their turn.
    for (size_t index = bindings.size(); index > 0; --index) {
        KeyBinding const& binding = bindings[index - 1];
        if (binding.context == context && is_keystroke(event, binding.keys) &&
            perform_in(&Scene::current(), std::string(binding.action)))
            return true;
    }
    return false;
}

bool click_by_key(Node const& node, Event event)
{
    Scene& scene = Scene::current();
    // While the scene has a text input, Enter and Space are left for typing and don't click.
    bool const is_button = node.behaviour->focus && node.behaviour->focus == scene.focused() &&
                           node.behaviour->hears(Event::Click) && !scene.input();
    if (!is_button || !(is_keystroke(event, "enter") || is_keystroke(event, "space")))
        return false;
    event.type = Event::Click;
    event.by_key = true;
    event.clicks = 1;
    // A key has no pointer position, so the click is placed in the middle of the node.
    event.x = node.bounds.center().x;
    event.y = node.bounds.center().y;
    tell(node, event, EventListener::Phase::Inside);
    return true;
}

} // namespace

bool route_key(std::span<Node* const> path, Event event)
{
    if (perform_binding(event, {}))
        return true;
    propagate(path, event);
    if (event.stopped)
        return true;
    // A listener may have moved the focus, and the key then acts on the newly focused node.
    for (Node const* node : Scene::current().focus_path())
        if (!node->behaviour->key_context.empty() && perform_binding(event, node->behaviour->key_context))
            return true;
    // `path` was made before the listeners ran. If they moved the focus, its first node is no
    // longer the focused one, and `click_by_key` does nothing.
    return !path.empty() && click_by_key(*path.front(), event);
}

bool route_action(std::span<Node* const> path, std::string_view action)
{
    for (Node const* node : path) {
        // The first match ends the search, so an inner node hides the same action on its
        // ancestors.
        auto const listener = std::ranges::find(node->behaviour->actions, action, &ActionListener::action);
        if (listener != node->behaviour->actions.end()) {
            listener->call({.type = Event::Key, .bounds = node->bounds, .window = &Scene::current()});
            return true;
        }
    }
    return false;
}

} // namespace toolkit
