/*
 * Builds the tree of nodes and stores layout wishes in it; sizes are computed later, when the
 * layout code reads them. `arrangement` says how a node places its children, `placement` how the
 * node itself sits in its parent. Setters change the node and return the same element, so calls
 * chain and a later call replaces an earlier value. Shorthands such as `center`, `cover` and
 * `flex1` are built from the basic setters.
 */
#include "toolkit/element.h"

#include "toolkit/internal/scene/node.h"

namespace toolkit {

Element div()
{
    return Element(frame_new<Node>());
}

Element Element::child(Element element) const
{
    // An empty element adds nothing, so a caller may pass an optional child without a check.
    if (element)
        node_->append(*element.node_);
    return *this;
}

Element Element::child(std::string_view words) const
{
    return child(text(words));
}

Element Element::children(Items<Element> elements) const
{
    for (Element element : elements)
        child(element);
    return *this;
}

Element Element::row() const
{
    node_->arrangement.flow = Arrangement::Flow::Row;
    return *this;
}

Element Element::col() const
{
    node_->arrangement.flow = Arrangement::Flow::Column;
    return *this;
}

Element Element::wrap() const
{
    // Matters to rows; a column stays in one line whatever this says.
    node_->arrangement.wraps = true;
    return *this;
}

Element Element::gap(float both) const
{
    return gap(both, both);
}

Element Element::gap(float across, float down) const
{
    node_->arrangement.gap_across = across;
    node_->arrangement.gap_down = down;
    return *this;
}

Element Element::items(Align align) const
{
    node_->arrangement.align = align;
    return *this;
}

Element Element::justify(Justify justify) const
{
    node_->arrangement.justify = justify;
    return *this;
}

Element Element::center() const
{
    return items(Align::Center).justify(Justify::Center);
}

Element Element::pad(float all) const
{
    return pad(all, all, all, all);
}

Element Element::pad(float top, float right, float bottom, float left) const
{
    node_->arrangement.padding = {top, right, bottom, left};
    return *this;
}

Element Element::pad_x(float sides) const
{
    node_->arrangement.padding.left = node_->arrangement.padding.right = sides;
    return *this;
}

Element Element::pad_y(float ends) const
{
    node_->arrangement.padding.top = node_->arrangement.padding.bottom = ends;
    return *this;
}

Element Element::w(Length length) const
{
    node_->placement.w = length;
    return *this;
}

Element Element::h(Length length) const
{
    node_->placement.h = length;
    return *this;
}

Element Element::min_w(Length length) const
{
    node_->placement.min_w = length;
    return *this;
}

Element Element::min_h(Length length) const
{
    node_->placement.min_h = length;
    return *this;
}

Element Element::max_w(Length length) const
{
    node_->placement.max_w = length;
    return *this;
}

Element Element::max_h(Length length) const
{
    node_->placement.max_h = length;
    return *this;
}

Element Element::basis(Length length) const
{
    node_->placement.basis = length;
    return *this;
}

Element Element::size(Length width, Length height) const
{
    return w(width).h(height);
}

Element Element::full() const
{
    return size(pct(100), pct(100));
}

Element Element::grow(float share) const
{
    // Spare room is split by share: with 90 pixels left over, shares of 1 and 2 add 30 and 60 to
    // the bases of two children, as long as no limit stops them.
    node_->placement.grow = share;
    return *this;
}

Element Element::fixed() const
{
    // When room is short, this child keeps its size, and its siblings give way or the content
    // overflows.
    node_->placement.shrinks = false;
    return *this;
}

Element Element::flex1() const
{
    // With a basis of 0, siblings in a row share the room by `grow` and not by their content. A
    // column without a given height ignores that basis and uses the child's own height, because it
    // has no room to share.
    node_->placement.shrinks = true;
    return grow().basis(0);
}

Element Element::self(Align align) const
{
    node_->placement.align = align;
    return *this;
}

Element Element::margin(Length top, Length right, Length bottom, Length left) const
{
    node_->placement.margin = {top, right, bottom, left};
    return *this;
}

Element Element::margin_top(Length length) const
{
    node_->placement.margin.top = length;
    return *this;
}

Element Element::margin_right(Length length) const
{
    node_->placement.margin.right = length;
    return *this;
}

Element Element::margin_bottom(Length length) const
{
    node_->placement.margin.bottom = length;
    return *this;
}

Element Element::margin_left(Length length) const
{
    node_->placement.margin.left = length;
    return *this;
}

Element Element::absolute() const
{
    // The flexbox skips such a child, so it takes no room from its siblings and adds nothing to
    // the parent's content height.
    node_->placement.absolute = true;
    return *this;
}

Element Element::cover() const
{
    return absolute().inset(0);
}

Element Element::inset(Length all) const
{
    // On a child that stays in the flow, insets shift it without moving its siblings. There, left
    // wins over right and top over bottom.
    node_->placement.inset = {all, all, all, all};
    return *this;
}

Element Element::top(Length length) const
{
    node_->placement.inset.top = length;
    return *this;
}

Element Element::right(Length length) const
{
    node_->placement.inset.right = length;
    return *this;
}

Element Element::bottom(Length length) const
{
    node_->placement.inset.bottom = length;
    return *this;
}

Element Element::left(Length length) const
{
    node_->placement.inset.left = length;
    return *this;
}

Element Element::around(Element inner) const
{
    // The wrapper takes over the place of `inner` in the parent and loses any placement set on it
    // before. `inner` goes back to the defaults, so that its margins and sizes don't apply twice.
    node_->placement = std::exchange(inner.node_->placement, {});
    if (inner.node_->clips) { // `inner` could shrink below its content, so this element must too.
        // An automatic minimum would hold the wrapper at the size of its content. A minimum that
        // the caller has set stays.
        for (Length* least : {&node_->placement.min_w, &node_->placement.min_h})
            if (least->is_automatic())
                *least = 0;
    }
    // `inner` grows to fill the wrapper's inner height, and the minimum of 0 lets it shrink along
    // with the wrapper.
    return col().child(inner.grow().min_h(0));
}

} // namespace toolkit
