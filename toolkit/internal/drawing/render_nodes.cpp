/*
 * Converts colours, boxes and gradients to GSK's types and wraps GSK's node constructors. A null
 * node stands for nothing to draw: group() skips it, and the functions that move, fade or clip a
 * node pass it on. Each RenderNode owns one reference, so nodes are shared by taking another
 * reference, not by copying. Movable is the only one here that keeps state, the last place and the
 * node made for it.
 */
#include "toolkit/internal/drawing/render_nodes.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace toolkit::render {

GdkRGBA to_rgba(Color color)
{
    // Red is in the highest byte and alpha in the lowest, so 0xff800040 gives about 1, 0.5, 0 and
    // 0.25.
    auto const channel = [=](int shift) { return static_cast<float>(color.rgba >> shift & 0xff) / 255; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

graphene_rect_t to_graphene(Rect rect)
{
    return {{rect.x, rect.y}, {rect.w, rect.h}};
}

GskRoundedRect rounded(Rect rect, Radii radii)
{
    GskRoundedRect outline{to_graphene(rect), {}};
    for (size_t corner = 0; corner < radii.size(); ++corner) {
        // Half the shorter side is the most that two corners can share without overlapping: a
        // radius of 30 in a box of 100 by 40 becomes 20. Negative radii become 0.
        float const radius = std::max(std::min({radii[corner], rect.w / 2, rect.h / 2}), 0.f);
        outline.corner[corner] = {radius, radius};
    }
    return outline;
}

std::pair<Point, Point> gradient_line(Rect bounds, Gradient gradient)
{
    // The gradient line is just long enough for its ends to colour the two farthest corners.
    float const angle = gradient.angle * std::numbers::pi_v<float> / 180;
    Point const direction{std::sin(angle), -std::cos(angle)};
    float const length = std::abs(bounds.w * direction.x) + std::abs(bounds.h * direction.y);
    auto const at = [=](float fraction) {
        float const distance = (fraction - 0.5f) * length;
        return Point{bounds.center().x + direction.x * distance, bounds.center().y + direction.y * distance};
    };
    constexpr float hard_edge = 0.001f;
    // The ends must differ, or the line would have no direction. With both at 0.5, the second
    // moves to 0.501, which looks like a sharp edge.
    return {at(gradient.from_at), at(std::max(gradient.to_at, gradient.from_at + hard_edge))};
}

Rect pixels_of(RenderNode const& node)
{
    graphene_rect_t bounds;
    gsk_render_node_get_bounds(node.get(), &bounds);
    // Rounds outwards: from 0.5 with a width of 10, the result runs from 0 to 11.
    graphene_rect_round_extents(&bounds, &bounds);
    return {bounds.origin.x, bounds.origin.y, bounds.size.width, bounds.size.height};
}

RenderNode filled(Rect rect, Color color)
{
    if (color.alpha() == 0 || rect.empty())
        return {};
    auto const bounds = to_graphene(rect);
    auto const rgba = to_rgba(color);
    return RenderNode(gsk_color_node_new(&rgba, &bounds));
}

RenderNode filled(Rect rect, Gradient gradient)
{
    // One colour needs no gradient. RenderList::rect relies on this for plain colours.
    if (gradient.from == gradient.to || rect.empty())
        return filled(rect, gradient.from);
    auto const bounds = to_graphene(rect);
    auto const [from, to] = gradient_line(rect, gradient);
    graphene_point_t const start{from.x, from.y}, end{to.x, to.y};
    // The stops are at 0 and 1 because gradient_line() has already moved the end points to
    // `from_at` and `to_at`.
    std::array const stops{GskColorStop{0, to_rgba(gradient.from)}, GskColorStop{1, to_rgba(gradient.to)}};
    return RenderNode(gsk_linear_gradient_node_new(&bounds, &start, &end, stops.data(), stops.size()));
}

RenderNode group(std::vector<RenderNode> const& nodes)
{
    std::vector<GskRenderNode*> children;
    children.reserve(nodes.size());
    for (RenderNode const& node : nodes)
        if (node)
            children.push_back(node.get());
    // A lone node needs no container. It gets a new reference, since the vector keeps its own.
    if (children.size() <= 1)
        return RenderNode(children.empty() ? nullptr : gsk_render_node_ref(children.front()));
    return RenderNode(gsk_container_node_new(children.data(), static_cast<guint>(children.size())));
}

RenderNode shared(RenderNode const& node)
{
    return RenderNode(node ? gsk_render_node_ref(node.get()) : nullptr);
}

RenderNode moved(RenderNode node, Point by)
{
    if (!node || by == Point{})
        return node;
    graphene_point_t const offset{by.x, by.y};
    Owned<GskTransform, gsk_transform_unref> const transform(gsk_transform_translate(nullptr, &offset));
    // GSK represents a transform without effect as null. The node is then returned unmoved.
    return transform ? RenderNode(gsk_transform_node_new(node.get(), transform.get())) : std::move(node);
}

RenderNode faded(RenderNode node, float opacity)
{
    if (!node || opacity >= 1)
        return node;
    return RenderNode(gsk_opacity_node_new(node.get(), opacity));
}

RenderNode clipped(RenderNode node, Rect rect, Radii radii)
{
    // Nothing can show through an empty clip, so the node is dropped.
    if (!node || rect.empty())
        return {};
    if (radii == Radii{}) {
        auto const bounds = to_graphene(rect);
        return RenderNode(gsk_clip_node_new(node.get(), &bounds));
    }
    auto const outline = rounded(rect, radii);
    return RenderNode(gsk_rounded_clip_node_new(node.get(), &outline));
}

RenderNode drawn(Rect rect, std::function<void(cairo_t*)> const& draw)
{
    auto const bounds = to_graphene(rect);
    RenderNode node(gsk_cairo_node_new(&bounds));
    // The context is released at the end of this statement, so the drawing is complete before the
    // node is used.
    draw(Cairo(gsk_cairo_node_get_draw_context(node.get())).get());
    return node;
}

RenderNode Movable::at(Point place)
{
    // The exchange stores the new place and yields the old one to compare. `placed_` is checked
    // too, because the first call may ask for the place that `place_` starts with. Nodes handed
    // out for earlier places stay valid through their own references.
    if (std::exchange(place_, place) != place || !placed_)
        placed_ = moved(shared(node_), place);
    return shared(placed_);
}

} // namespace toolkit::render
