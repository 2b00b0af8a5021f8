/*
 * Keeps the scroll position of a box under two sign conventions: the stored offsets run from 0
 * down to minus the maximum, while `revealing` and `settle` calculate with positive distances. The
 * setters only note a request in the state; `settle` turns it into a clamped offset once the new
 * sizes are known. `scroll_by` moves at once, within the maxima that the last `settle` stored.
 */
#include "toolkit/internal/scene/scrolling.h"

namespace toolkit {

Scroll new_scroll()
{
    return std::make_shared<ScrollState>();
}

void ScrollState::set_y(float offset)
{
    y = offset;
    wants_end = false;
    wanted_item.reset();
}

void ScrollState::to_end()
{
    wants_end = true;
    wanted_item.reset();
}

void ScrollState::to_item(size_t index, Reveal reveal)
{
    wants_end = false;
    wanted_item = {index, reveal};
}

Size view_size(Node const& node)
{
    return {node.frame.w - node.outline.border.across(), node.frame.h - node.outline.border.down()};
}

float revealing(Extent item, Reveal reveal, float scrolled, float view_height)
{
    float const at_top = item.top, at_bottom = item.top + item.height - view_height;
    switch (reveal) {
    case Reveal::Top: return at_top;
    case Reveal::Bottom: return at_bottom;
    case Reveal::Nearest: break;
    }
    // With a view 100 high, scrolled by 50, an item at 200 of height 20 gives at_bottom 120, so
    // the result is 120. For an item taller than the view at_bottom exceeds at_top, and the outer
    // `min` lets its top win.
    return std::min(std::max(scrolled, at_bottom), at_top);
}

void settle(ScrollState& scroll, Size view, Size content, std::optional<Extent> wanted)
{
    // Must come before the sizes change: `at_end` compares the offset with the old max_y, and
    // content that has just grown would no longer count as scrolled to its end.
    bool const to_end = scroll.wants_end || (scroll.keeps_end && scroll.at_end());
    scroll.width = view.w;
    scroll.height = view.h;
    scroll.max_x = std::max(content.w - view.w, 0.f);
    scroll.max_y = std::max(content.h - view.h, 0.f);

    float scrolled = to_end ? scroll.max_y : -scroll.y;
    // An item takes precedence over the end. `wanted` may only be given while `wanted_item` is
    // set, because its reveal mode is read from there.
    if (wanted)
        scrolled = revealing(*wanted, scroll.wanted_item->reveal, -scroll.y, view.h);
    scroll.x = std::clamp(scroll.x, -scroll.max_x, 0.f);
    // Going through `set_y` also clears the requests, so each is served once.
    scroll.set_y(-std::clamp(scrolled, 0.f, scroll.max_y));
}

bool scroll_by(ScrollState& scroll, Axes axes, float dx, float dy)
{
    // Lets a purely vertical wheel move a box that scrolls sideways.
    if (axes == Axes::Horizontal && dx == 0)
        std::swap(dx, dy);
    // Asks whether there is any room at all, not whether the offset will change: a box already at
    // its limit still returns true.
    if ((dx == 0 || scroll.max_x <= 0) && (dy == 0 || scroll.max_y <= 0))
        return false;
    scroll.x = std::clamp(scroll.x - dx, -scroll.max_x, 0.f);
    scroll.set_y(std::clamp(scroll.y - dy, -scroll.max_y, 0.f));
    return true;
}

} // namespace toolkit
