/*
 * Runs a tooltip through its phases for the nearest hovered node that offers one. `follow` tracks
 * the pointer and starts a timer on each move while waiting; the timer switches to Shown and
 * requests a frame, in which `build` makes the element and `corner` places it. A change of owner
 * returns to Waiting, whereas `dismiss` lasts until the owner changes.
 */
#include "toolkit/internal/scene/tooltip.h"

#include "toolkit/internal/scene/scene.h"

namespace toolkit {
namespace {

constexpr std::chrono::milliseconds rest_before_showing{500};
constexpr float distance_from_pointer = 14;

Node const* owner_under(Pointer const& pointer)
{
    for (Node const* node : pointer.hovered())
        if (node->behaviour->tooltip)
            return node;
    return nullptr;
}

// Works on one axis. With a room of 200 and a size of 50, a pointer at 100 gives 114; at 180 the
// tooltip would end at 244, so it goes before the pointer, at 116. The result doesn't go below 0.
float beside(float pointer, float size, float room)
{
    float const after = pointer + distance_from_pointer;
    return after + size <= room ? after : std::max(pointer - distance_from_pointer - size, 0.f);
}

} // namespace

void Tooltip::follow(Pointer const& pointer)
{
    Node const* node = owner_under(pointer);
    auto const owner = node ? std::optional(node->key) : std::nullopt;
    // Both exchanges must run before the early return, or the next call would compare with
    // outdated values.
    bool const moved = std::exchange(pointer_, pointer.position()) != pointer.position();
    if (std::exchange(owner_, owner) != owner)
        close(Phase::Waiting);
    if (!owner || phase_ != Phase::Waiting || !moved)
        return;
    // The anchor is set only while waiting, so a tooltip that is shown stays in place when the
    // pointer moves on. Assigning `wait_` cancels the previous timer, which restarts the delay at
    // each move.
    anchor_ = *pointer.position();
    wait_ = after(rest_before_showing, [this, scene = &Scene::current()] {
        phase_ = Phase::Shown;
        scene->request_frame();
    });
}

void Tooltip::dismiss()
{
    close(Phase::Dismissed);
}

void Tooltip::close(Phase next)
{
    // Without this a timer still pending could show the tooltip after it was dismissed or its
    // owner had changed. A frame is needed only if a tooltip was visible until now.
    wait_.cancel();
    if (std::exchange(phase_, next) == Phase::Shown)
        Scene::current().request_frame();
}

Element Tooltip::build(Pointer const& pointer) const
{
    Node const* owner = owner_under(pointer);
    return owner && phase_ == Phase::Shown ? owner->behaviour->tooltip() : Element();
}

Point Tooltip::corner(Size tooltip, Rect window) const
{
    return {beside(anchor_.x, tooltip.w, window.w), beside(anchor_.y, tooltip.h, window.h)};
}

} // namespace toolkit
