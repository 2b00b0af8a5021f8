/*
 * Records listeners, focus, scrolling and other input behaviour on the node behind an `Element`;
 * nothing is dispatched here. Setters return the same element, so calls chain. Listeners add up
 * over several calls, while plain values such as the cursor are replaced. Action names and key
 * contexts are copied into the frame's memory, so callers may pass short-lived strings.
 */
#include "toolkit/element.h"

#include "toolkit/internal/scene/arena.h"
#include "toolkit/internal/scene/node.h"

namespace toolkit {
namespace {

using Phase = EventListener::Phase;

Phase phase_of(Where where)
{
    return where == Where::Inside ? Phase::Inside : where == Where::Outside ? Phase::Outside : Phase::Anywhere;
}

void listen(Node& node, EventListener listener)
{
    // An empty listener is dropped before the node's behaviour is touched, so a caller may pass an
    // optional one without a check.
    if (listener.call)
        frame_append(node.behave().listeners, listener);
}

} // namespace

Element Element::on(Event::Type type, Listener listener, Where where) const
{
    listen(*node_, {type, phase_of(where), listener});
    return *this;
}

Element Element::capture(Event::Type type, Listener listener) const
{
    listen(*node_, {type, Phase::Capture, listener});
    return *this;
}

Element Element::on_press(Listener listener) const
{
    // Unlike `on` with `Event::Press`, this also names the left button.
    listen(*node_, {Event::Press, Phase::Inside, listener, Button::Left});
    return *this;
}

Element Element::on_click(Listener listener) const
{
    return on(Event::Click, listener);
}

Element Element::on_key(Listener listener) const
{
    return on(Event::Key, listener);
}

Element Element::on_hover(Fn<void(bool)> listener) const
{
    if (listener)
        frame_append(node_->behave().hover_listeners, listener);
    return *this;
}

Element Element::on_action(std::string_view action, Listener listener) const
{
    if (listener)
        frame_append(node_->behave().actions, {frame_copy(action), listener});
    return *this;
}

Element Element::cursor(Cursor cursor) const
{
    node_->behave().cursor = cursor;
    return *this;
}

Element Element::occlude(Occlusion occlusion) const
{
    node_->behave().occlusion = occlusion;
    return *this;
}

Element Element::drag(uint64_t payload) const
{
    node_->behave().drag_payload = payload;
    return *this;
}

Element Element::tooltip(Fn<Element()> build) const
{
    node_->behave().tooltip = build;
    return *this;
}

Element Element::area(Area area) const
{
    node_->behave().area = area;
    return *this;
}

Element Element::scroll(Scroll state, Axes axes) const
{
    node_->behave().scroll_axes = axes;
    // The state moves into an object made for the frame, and the node keeps what its `get()`
    // returns. Clipping also matters to layout: a clipped child may shrink below its content,
    // which leaves something to scroll.
    node_->behave().scroll = frame_new<Scroll>(std::move(state))->get();
    return clip();
}

Element Element::focus(FocusHandle handle) const
{
    node_->behave().focus = handle;
    return *this;
}

Element Element::key_context(std::string_view context) const
{
    node_->behave().key_context = frame_copy(context);
    return *this;
}

} // namespace toolkit
