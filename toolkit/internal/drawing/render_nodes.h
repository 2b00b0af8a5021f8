#pragma once

#include "toolkit/color.h"
#include "toolkit/internal/drawing/owned.h"
#include "toolkit/internal/scene/node.h"

#include <vector>

/// Creates GSK render nodes from the toolkit's types. Functions that take a node return it if it needs no change.
namespace toolkit::render {

GdkRGBA to_rgba(Color);
graphene_rect_t to_graphene(Rect);
GskRoundedRect rounded(Rect, Radii);

/// The two points at which a gradient over `bounds` reaches its colours.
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

/// A node drawn around the origin. `at` returns the same node for the same place, so that GSK needn't compare it.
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
