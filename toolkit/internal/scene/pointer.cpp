/*
 * Turns pointer events into hover states, clicks, drags and scrolling. `handle` first finds the
 * nodes under the pointer and then passes the event to the method for its type, which relies on
 * `hovered_` being up to date. `hovered_` points to nodes of the current frame, front to back;
 * what must outlast a frame, such as the nodes of a press, is held as keys. A node that came under
 * the pointer without being reached by the user is marked as slipped.
 */
#include "toolkit/internal/scene/pointer.h"

#include "toolkit/internal/scene/listeners.h"
#include "toolkit/internal/scene/scene.h"
#include "toolkit/internal/scene/scrolling.h"

#include <cmath>

namespace toolkit {
namespace {

/// A press that moves by less than this is still a click.
constexpr float drag_threshold = 4;

/// Once an element has been under the pointer for so long, the user has seen it and a click is meant for it.
constexpr Duration time_to_see = 300ms;

bool contains(auto const& list, auto const& item)
{
    return std::ranges::find(list, item) != list.end();
}

std::vector<uint64_t> keys_of(std::span<Node* const> nodes)
{
    std::vector<uint64_t> keys;
    for (Node const* node : nodes)
        keys.push_back(node->key);
    return keys;
}

void tell_of_hover(Node const& node, bool entered)
{
    for (auto const& listener : node.behaviour->hover_listeners)
        listener(entered);
    Scene::current().invalidate();
}

// A node counts as within itself.
bool is_within(Node const* node, Node const& ancestor)
{
    while (node && node != &ancestor)
        node = node->parent;
    return node != nullptr;
}

/// Whether the box can scroll or listens to the wheel.
bool follows_wheel(Node const& box)
{
    // A scroll box whose content fits does not count, since the wheel cannot move it.
    ScrollState const* const scroll = box.scroll();
    return (scroll && (scroll->max_x > 0 || scroll->max_y > 0)) ||
           (box.behaviour && box.behaviour->hears(Event::Wheel));
}

bool is_moved_by_wheel(Node const* node)
{
    while (node && !follows_wheel(*node))
        node = node->parent;
    return node != nullptr;
}

} // namespace

std::vector<Node*> Pointer::nodes_under(Event::Type type) const
{
    std::vector<Node*> under;
    if (!position_)
        return under;
    for (size_t index = regions_.size(); index > 0; --index) {
        Node& node = *regions_[index - 1];
        // Front to back, a node comes right after its descendants. So the last node in `under` shows whether a
        // descendant was hit.
        bool const through_child = !under.empty() && is_within(under.back(), node);
        // A child may stick out of its parent, so a hit on the child also counts for the parent,
        // wherever the parent's own bounds end.
        if (!through_child && !node.visible_bounds().contains(*position_))
            continue;
        under.push_back(&node);
        auto const occlusion = node.behaviour->occlusion;
        // The occluder itself is still hit. One that does not occlude everything lets the wheel
        // through to what lies behind.
        if (occlusion == Occlusion::Everything || (occlusion && type != Event::Wheel))
            break;
    }
    return under;
}

/// Includes the ancestors of an occluder: they get no events, but the pointer is still over them.
std::vector<uint64_t> Pointer::keys_around_pointer() const
{
    auto keys = keys_of(hovered_);
    for (Node const* node = hovered_.empty() ? nullptr : hovered_.back()->parent; node; node = node->parent)
        if (node->behaviour)
            keys.push_back(node->key);
    return keys;
}

// `reaches` tells whether the nodes now under the pointer count as reached by the user. If not,
// the earlier keys stay, and a popup that opens under a resting pointer is marked as slipped.
void Pointer::update_hover(bool reaches)
{
    for (Node* node : hovered_)
        node->hovered = node->pressed = false;
    hovered_ = nodes_under(Event::Move);
    if (reaches)
        reached_keys_ = keys_of(hovered_);
    for (Node* node : hovered_) {
        node->hovered = true;
        node->slipped = !contains(reached_keys_, node->key);
        // The press shows only while the pointer is over a node that took it, and returns when the
        // pointer does.
        node->pressed = press_ && contains(press_->keys, node->key);
    }

    auto const before = std::exchange(hovered_keys_, keys_around_pointer());
    if (before == hovered_keys_)
        return;
    // Starts the wait for `time_to_see`, which runs on as long as the same keys are around the
    // pointer.
    changed_at_ = Scene::current().now();
    // Two passes, so that every leaving is told before any entering.
    for (bool const entered : {false, true})
        for (Node const* node : regions_)
            if (!node->behaviour->hover_listeners.empty() && contains(hovered_keys_, node->key) == entered &&
                contains(before, node->key) != entered)
                tell_of_hover(*node, entered);
}

void Pointer::find_again()
{
    // Must come first: `update_hover` writes to the nodes in `hovered_`, and these may belong to
    // the previous frame.
    hovered_.clear();
    update_hover(false);
}

void Pointer::leave_window()
{
    // While a button is held, the last position is kept, so that a drag can go on outside the
    // window.
    if (press_)
        return;
    position_.reset();
    if (!hovered_.empty())
        Scene::current().request_frame();
    update_hover(true);
}

// Scrolling is the user's doing, so nodes that the wheel can move count as reached although the
// pointer rests. Others stay slipped.
void Pointer::reach_scrolled()
{
    reached_keys_.clear();
    for (Node* node : hovered_) {
        node->slipped &= !is_moved_by_wheel(node);
        if (!node->slipped)
            reached_keys_.push_back(node->key);
    }
}

void Pointer::handle(Event event)
{
    bool const moves = std::exchange(position_, event.position()) != event.position();
    auto const before = hovered_;
    // Worked out before `update_hover`, which may set `changed_at_` to the present and so make the
    // wait start over.
    bool const is_seen = event.type == Event::Press && Scene::current().now() - changed_at_ >= time_to_see;
    // During a press nothing new is reached, even if the pointer moves.
    update_hover((moves || is_seen) && !press_);
    if (hovered_ != before)
        Scene::current().request_frame();

    switch (event.type) {
    case Event::Press: return press(event);
    case Event::Release: return release(event);
    case Event::Wheel: return wheel(event);
    default: return move(event);
    }
}

// Returns how many nodes of `under`, from the front, the event got to. `press` uses this to leave
// out those behind a listener that stopped it.
size_t Pointer::send(Event& event, std::span<Node* const> under)
{
    size_t const reached = propagate(under, event);
    for (size_t index = regions_.size(); index > 0; --index) {
        Node const& node = *regions_[index - 1];
        if (!node.hovered)
            tell(node, event, EventListener::Phase::Outside);
        tell(node, event, EventListener::Phase::Anywhere);
    }
    return reached;
}

// Works on a copy, so a listener that stops a drop does not also stop the release that follows.
void Pointer::send_as(Event::Type type, Event event, std::span<Node* const> under)
{
    event.type = type;
    send(event, under);
}

void Pointer::press(Event event)
{
    auto const reached = std::span(hovered_).first(send(event, hovered_));
    if (event.button != Button::Left)
        return;
    // The old press must go first, since `cursor` would otherwise return the cursor of that press
    // instead of the one for this place.
    press_.reset();
    press_ = Press{event.position(), event.clicks, cursor(), area(), keys_of(reached)};
    for (Node const* node : reached) {
        // The frontmost payload wins.
        if (!press_->payload)
            press_->payload = node->behaviour->drag_payload;
        if (node->behaviour->pressed)
            Scene::current().request_frame();
    }
}

void Pointer::move(Event event)
{
    // The release went elsewhere, as when another program grabbed the pointer.
    if (press_ && !event.left_held)
        press_.reset();
    send_as(Event::Move, event, hovered_);
    if (!press_ || !press_->payload)
        return;
    // From (10, 10), a move to (13, 12) covers 3.6 and is still a click; (13, 13) covers 4.2 and
    // starts a drag. Coming back does not end it. Without a payload, a press never becomes a drag.
    press_->dragging |= std::hypot(event.x - press_->position.x, event.y - press_->position.y) >= drag_threshold;
    event.payload = *press_->payload;
    if (press_->dragging)
        send_as(Event::Drag, event, hovered_);
}

void Pointer::release(Event event)
{
    if (event.button != Button::Left || !press_)
        return send_as(Event::Release, event, hovered_);
    // Taken out before any listener runs, so they find no press in progress. The `pressed` flags
    // used below were set earlier, by `handle`.
    Press const press = *std::exchange(press_, {});
    Scene::current().request_frame();

    event.clicks = press.clicks;
    if (press.dragging) {
        event.payload = *press.payload;
        send_as(Event::Drop, event, hovered_);
    }
    send_as(Event::Release, event, hovered_);
    if (press.dragging)
        return;

    auto clicked = hovered_;
    // A click needs both ends: the node took the press and is under the pointer at the release.
    std::erase_if(clicked, [](Node const* node) { return !node->pressed; });
    send_as(Event::Click, event, clicked);
    if (press.area && press.area == area())
        Scene::current().click_area(*press.area);
}

void Pointer::wheel(Event event)
{
    // Searched anew, because `hovered_` stops at occluders that let the wheel pass.
    auto const under = nodes_under(Event::Wheel);
    send(event, under);
    if (event.stopped)
        return;
    // Shift turns a vertical wheel sideways, unless the event already has a horizontal part.
    if (event.shift && event.dx == 0)
        std::swap(event.dx, event.dy);
    // From front to back, until `scroll_by` reports success; a box that reports none leaves the
    // wheel to the next one behind it.
    for (Node const* node : under)
        if (node->scroll() && scroll_by(*node->scroll(), *node->behaviour->scroll_axes, event.dx, event.dy))
            return Scene::current().request_frame();
}

Cursor Pointer::cursor() const
{
    // The cursor stays as it was at the press, whatever the pointer passes over.
    if (press_)
        return press_->cursor;
    for (Node const* node : hovered_) {
        if (auto const over_text = node->content ? node->content->cursor_at(*node, *position_) : std::nullopt)
            return *over_text;
        if (node->behaviour->cursor)
            return *node->behaviour->cursor;
    }
    return Cursor::Arrow;
}

std::optional<Area> Pointer::area() const
{
    bool is_heard = false;
    for (Node const* node : hovered_) {
        Behaviour const& behaviour = *node->behaviour;
        // A drag area gives way to a node in front that takes presses, clicks or drags, such as a
        // button in a title bar. The node's own listeners are noted only afterwards, so they do
        // not block its own area.
        if (behaviour.area && (*behaviour.area != Area::Drag || !(is_heard || node->slipped)))
            return behaviour.area;
        is_heard |= behaviour.hears(Event::Press) || behaviour.hears(Event::Click) || behaviour.drag_payload;
    }
    return {};
}

} // namespace toolkit
