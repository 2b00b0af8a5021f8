/*
 * Sizes and places a node by its insets from the parent's border, with the same arithmetic for
 * both axes. The width is settled first because the natural height depends on it; the position
 * comes last because it needs the size that the layout produced. The parent's frame must already
 * have its size.
 */
#include "toolkit/internal/scene/alignment.h"
#include "toolkit/internal/scene/layout.h"
#include "toolkit/internal/scene/measure.h"

namespace toolkit {
namespace {

/// One axis of an absolute node within its parent's border.
struct AbsoluteAxis {
    std::optional<float> before, after; ///< the insets
    Margins margin;
    float room;

    // With a room of 200, insets 10 and 20 and margins of 5 each, 160 remain. The result can be
    // negative.
    float available() const { return room - before.value_or(0) - after.value_or(0) - margin.sum(); }
    bool is_spanned() const { return before && after; }

    /// Returns where the node starts. Without insets, it is placed like the parent's only child.
    float start(float size, float padding_before, float padding_after, Align align) const
    {
        // With both insets set, a node of another size keeps to the leading one.
        if (is_spanned())
            return *before + aligned(size, room - *before - *after, margin, Align::Start);
        if (before)
            return *before + margin.before;
        if (after)
            return room - *after - margin.after - size;
        return padding_before + aligned(size, room - padding_before - padding_after, margin, align);
    }
};

} // namespace

void lay_out_absolute(Node& node)
{
    Node const& parent = *node.parent;
    Placement const& wish = node.placement;
    Rect const box = Rect{0, 0, parent.frame.w, parent.frame.h}.inset(parent.outline.border);
    AbsoluteAxis const across{in_pixels(wish.inset.left, box.w), in_pixels(wish.inset.right, box.w),
                              margins_across(node, box.w), box.w};
    // Vertical margins are also based on the width of the box, as in CSS.
    AbsoluteAxis const down{in_pixels(wish.inset.top, box.h), in_pixels(wish.inset.bottom, box.h),
                            margins_down(node, box.w), box.h};

    // Two insets stretch the node only if it has no width of its own.
    float const width = wish.w.is_automatic() && across.is_spanned() ? width_limits(node, box.w)(across.available())
                                                                     : fitting_width(node, across.available(), box.w);
    auto height = in_pixels(wish.h, box.h);
    if (!height)
        height = down.is_spanned() ? down.available() : natural_height(node, width);
    lay_out(node, {width, height_limits(node, box.h)(*height)});

    // Right for a column; a row swaps the two axes.
    Align along_x = alignment_of(node), along_y = as_alignment(parent.arrangement.justify);
    if (parent.arrangement.flow == Arrangement::Flow::Row)
        std::swap(along_x, along_y);
    Edges const& padding = parent.arrangement.padding;
    node.frame.x = box.x + across.start(node.frame.w, padding.left, padding.right, along_x);
    node.frame.y = box.y + down.start(node.frame.h, padding.top, padding.bottom, along_y);
}

} // namespace toolkit
