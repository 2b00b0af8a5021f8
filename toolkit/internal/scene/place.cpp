/*
 * Turns frames that are relative to the parent into bounds in the window, from the root of a
 * subtree down. A node's bounds come first, because its content may need them to build children;
 * then absolute children are laid out, and only then is the scroll position settled, as it depends
 * on the extent of them all. The children are placed last, with the scrolled corner and the
 * narrowed clip.
 */
#include "toolkit/internal/scene/place.h"

#include "toolkit/internal/scene/layout.h"
#include "toolkit/internal/scene/measure.h"
#include "toolkit/internal/scene/resolve.h"
#include "toolkit/internal/scene/scene.h"
#include "toolkit/internal/scene/scrolling.h"

#include <cmath>

namespace toolkit {
namespace {

/// Edges are rounded, not sizes, so that neighbours neither overlap nor leave a gap.
Rect on_whole_pixels(Point corner, Rect frame)
{
    auto const nearest = [](float position) { return std::floor(position + 0.5f); };
    float const x = nearest(corner.x), y = nearest(corner.y);
    // From 10.4 with a width of 20.3, the edges 10.4 and 30.7 become 10 and 31, so the width is
    // 21, and a neighbour that starts at 30.7 also starts at 31.
    return {x, y, nearest(corner.x + frame.w) - x, nearest(corner.y + frame.h) - y};
}

std::optional<Extent> child_extent(Node const& node, size_t index)
{
    for (Node const* child = node.first_child; child; child = child->next)
        if (index-- == 0)
            return Extent{child->frame.y - node.outline.border.top, child->frame.h};
    return {};
}

// How far the children reach, measured from the inside of the border. The upper and left padding
// is already part of their positions: with a border of 1 and a padding of 8, a child at 9 that is
// 100 wide gives 109 + 8 - 1 = 116. Absolute children ignore the padding.
Size content_size(Node const& node)
{
    Size size;
    for (Node const* child = node.first_child; child; child = child->next) {
        Edges const margin = margins(*child, node.frame.w);
        Edges const padding = child->placement.absolute ? Edges{} : node.arrangement.padding;
        size.w = std::max(size.w, child->frame.right() + margin.right + padding.right - node.outline.border.left);
        size.h = std::max(size.h, child->frame.bottom() + margin.bottom + padding.bottom - node.outline.border.top);
    }
    return size;
}

void scroll_box(Node& node)
{
    ScrollState& scroll = *node.scroll();
    Size const view = view_size(node), content = content_size(node);
    Axes const axes = *node.behaviour->scroll_axes;
    auto const wanted = scroll.wanted_item ? child_extent(node, scroll.wanted_item->index) : std::nullopt;
    // An axis that does not scroll reports no content, so there is nothing to scroll to along it.
    settle(scroll, view, {axes == Axes::Vertical ? 0 : content.w, axes == Axes::Horizontal ? 0 : content.h}, wanted);
}

class WithBounds final : public Content {
public:
    explicit WithBounds(Fn<Element(Rect)> build) : build_(build) {}

    void place(Node& node) override
    {
        Element const content = build_(node.bounds);
        if (!content)
            return;
        // The new subtree missed the earlier steps of the frame, so they are made up for here,
        // once it has its parent.
        node.append(*content.node());
        resolve(*content.node(), 0);
        // The size is unchanged, but the flag dates from the layout without the new child.
        node.measures.laid_out = false;
        lay_out(node, {node.frame.w, node.frame.h});
    }

    std::string describe() const override { return "box"; }

private:
    Fn<Element(Rect)> build_;
};

} // namespace

Element with_bounds(Fn<Element(Rect)> content)
{
    return element_with(*frame_new<WithBounds>(content));
}

void place(Node& node, Point origin, Rect clip, std::vector<Node*>& regions)
{
    // Children start from this unrounded corner, not from `bounds`, so rounding errors do not add
    // up with depth.
    Point corner{origin.x + node.frame.x, origin.y + node.frame.y};
    node.bounds = on_whole_pixels(corner, node.frame);
    node.clip = clip;
    Scene::current().enter(node);

    if (node.behaviour) {
        // Added before its descendants, which gives the order back to front that hit tests rely
        // on.
        regions.push_back(&node);
        if (node.behaviour->scroll_axes && !node.scroll())
            node.behaviour->scroll = element_state<ScrollState>({"scroll", node.key}).get();
    }
    if (node.content)
        node.content->place(node);
    for (Node* child = node.first_child; child; child = child->next)
        if (child->placement.absolute)
            lay_out_absolute(*child);

    if (ScrollState const* scroll = node.scroll()) {
        if (!node.content || !node.content->is_list())
            scroll_box(node);
        // The offset is added, so a `y` of -30 moves the children up by 30 while the node itself
        // stays.
        corner = {corner.x + scroll->x, corner.y + scroll->y};
    }
    // Cut at the inside of the border: children may show in the padding but not over the border.
    if (node.clips)
        clip = clip.intersection(node.bounds.inset(node.outline.border));
    for (Node* child = node.first_child; child; child = child->next)
        place(*child, corner, clip, regions);
}

} // namespace toolkit
