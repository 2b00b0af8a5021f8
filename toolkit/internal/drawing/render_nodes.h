#pragma once

#include "toolkit/color.h"
#include "toolkit/internal/drawing/owned.h"
#include "toolkit/internal/scene/node.h"

#include <vector>

/// GSK's render nodes in the toolkit's terms. Those that take a node hand it back if there is nothing to do.
namespace toolkit::render {

GdkRGBA to_rgba(Color);
graphene_rect_t to_graphene(Rect);
GskRoundedRect rounded(Rect, Radii);

/// Where a gradient over `bounds` has its two colours.
std::pair<Point, Point> gradient_line(Rect bounds, Gradient);

/// The whole pixels that a node draws on.
Rect pixels_of(RenderNode const&);

RenderNode filled(Rect, Gradient);
RenderNode filled(Rect, Color);
RenderNode group(std::vector<RenderNode> const&);
RenderNode shared(RenderNode const&);
RenderNode moved(RenderNode, Point by);
RenderNode faded(RenderNode, float opacity);
RenderNode clipped(RenderNode, Rect, Radii = {});
RenderNode drawn(Rect bounds, std::function<void(cairo_t*)> const& draw);

/// A node drawn around the origin. While it stays in one place it is the same node, which GSK need not compare.
class Movable {
public:
    Movable() = default;
    explicit Movable(RenderNode node) : node_(std::move(node)) {}

    explicit operator bool() const { return node_ != nullptr; }
    RenderNode at(Point);

private:
    RenderNode node_, placed_;
    Point place_;
};

} // namespace toolkit::render
