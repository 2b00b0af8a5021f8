/*
 * Turns a node's margins, its alignment and the spare room into the start position of a box on one
 * axis; the flexbox reads margins for both axes here and passes them to `aligned`.
 */
#include "toolkit/internal/scene/alignment.h"

#include "toolkit/internal/scene/measure.h"

namespace toolkit {

Margins margins_across(Node const& node, float parent_width)
{
    Edges const edges = margins(node, parent_width);
    return {edges.left, edges.right, node.placement.margin.left.is_automatic(),
            node.placement.margin.right.is_automatic()};
}

Margins margins_down(Node const& node, float parent_width)
{
    Edges const edges = margins(node, parent_width);
    return {edges.top, edges.bottom, node.placement.margin.top.is_automatic(),
            node.placement.margin.bottom.is_automatic()};
}

Align alignment_of(Node const& node)
{
    // The parent is read even if the node has its own alignment, so a node without a parent must
    // not come here.
    return node.placement.align.value_or(node.parent->arrangement.align);
}

float aligned(float size, float room, Margins margin, Align align)
{
    float const spare = room - size - margin.sum();
    // Automatic margins override the alignment: a size of 40 in a room of 100, with two automatic
    // margins that count 0 themselves, starts at 30.
    if (int const automatic_count = margin.automatic_count())
        return margin.before + (margin.before_automatic ? std::max(spare, 0.f) / automatic_count : 0);
    return margin.before + (align == Align::Center ? spare / 2 : align == Align::End ? spare : 0);
}

Align as_alignment(Justify justify)
{
    return justify == Justify::Center ? Align::Center : justify == Justify::End ? Align::End : Align::Start;
}

} // namespace toolkit
