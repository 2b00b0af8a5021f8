/*
 * Resolves lengths to pixels and works out how wide a node would like to be and how narrow it can
 * get. Both widths come from the bottom up: a node takes the larger of what its content and its
 * children need and adds its border and padding. The results stay in `node.measures`, so children
 * added after the first measurement do not count until those values are cleared.
 */
#include "toolkit/internal/scene/measure.h"

namespace toolkit {
namespace {

// Border and padding are the floor: if they take 24, a minimum of 10 still gives 24. A maximum
// that is automatic or cannot be resolved is infinite.
Limits limits(Length least, Length most, float surround, std::optional<float> whole)
{
    return {std::max(in_pixels(least, whole).value_or(0), surround), in_pixels(most, whole).value_or(Limits{}.most)};
}

/// The widths of the children in the flow: added up if they stand side by side, else the largest.
float children_width(Node& node, bool side_by_side, float (*width_of)(Node&))
{
    float total = 0, gap = 0;
    for (Node* child = node.first_child; child; child = child->next) {
        if (child->placement.absolute)
            continue;
        // Percentage margins count as 0, since the parent's width is still being worked out.
        float const outer = width_of(*child) + margins(*child, 0).across();
        total = side_by_side ? total + gap + outer : std::max(total, outer);
        // Set after the sum, so that no gap precedes the first child: 50 and 30 with a gap of 10
        // make 90.
        gap = node.arrangement.gap_across;
    }
    return total;
}

bool is_row(Node const& node)
{
    return node.arrangement.flow == Arrangement::Flow::Row;
}

float preferred_width(Node& child)
{
    auto const own = in_pixels(child.placement.w);
    return width_limits(child, {})(own ? *own : widest(child));
}

float minimum_width(Node& child)
{
    Placement const& placement = child.placement;
    if (in_pixels(placement.w) || (!placement.shrinks && is_row(*child.parent)))
        return preferred_width(child);
    // A `min_w` of the element's own replaces the minimum of its content, so 0 lets it shrink to
    // its border and padding.
    return width_limits(child, {})(placement.min_w.is_automatic() ? narrowest(child) : 0);
}

} // namespace

std::optional<float> in_pixels(Length length, std::optional<float> whole)
{
    if (length.unit == Length::Unit::Pixels)
        return length.value;
    if (length.unit == Length::Unit::Percent && whole)
        return *whole * length.value / 100;
    return {};
}

Edges margins(Node const& node, float parent_width)
{
    auto const side = [=](Length length) { return in_pixels(length, parent_width).value_or(0); };
    auto const& margin = node.placement.margin;
    return {side(margin.top), side(margin.right), side(margin.bottom), side(margin.left)};
}

Limits width_limits(Node const& node, std::optional<float> parent_width)
{
    return limits(node.placement.min_w, node.placement.max_w, node.surround().across(), parent_width);
}

Limits height_limits(Node const& node, std::optional<float> parent_height)
{
    return limits(node.placement.min_h, node.placement.max_h, node.surround().down(), parent_height);
}

float widest(Node& node)
{
    auto& known = node.measures.widest;
    if (!known) {
        float const content = node.content ? node.content->widest(node) : 0;
        known = node.surround().across() + std::max(content, children_width(node, is_row(node), preferred_width));
    }
    return *known;
}

float narrowest(Node& node)
{
    if (node.clips)
        return node.surround().across();
    auto& known = node.measures.narrowest;
    if (!known) {
        float const content = node.content ? node.content->narrowest(node) : 0;
        // A wrapping row can give each child its own line, so the largest minimum counts, not the
        // sum.
        bool const side_by_side = is_row(node) && !node.arrangement.wraps;
        known = node.surround().across() + std::max(content, children_width(node, side_by_side, minimum_width));
    }
    return *known;
}

float fitting_width(Node& node, float available, float parent_width)
{
    Limits const limit = width_limits(node, parent_width);
    if (auto const own = in_pixels(node.placement.w, parent_width))
        return limit(*own);
    // With a widest of 300 and a narrowest of 120, 200 available gives 200, but 80 gives 120.
    return limit(widest(node) <= available ? widest(node) : std::max(available, narrowest(node)));
}

} // namespace toolkit
