/*
 * Stores how an element looks: fill, outline, text changes, ids, looks for hover and press, and
 * animations. Colours, opacity and shadows go through `Refinement`, which writes to a `Look`, so
 * the same setters serve the node's base look and its separate looks for hover, press and group
 * hover. Border widths, radii and clipping sit on the node itself. Names and shadow lists are
 * copied into the frame's memory, so callers may pass short-lived ones.
 */
#include "toolkit/element.h"

#include "toolkit/internal/scene/arena.h"
#include "toolkit/internal/scene/node.h"

namespace toolkit {
namespace {

// Lets `change` write to a look that is created on first use. Later calls refine the same look, so
// two `hover` calls add up, and the later one wins where both set a property. An empty `change`
// still creates the look.
void refine(Look*& look, Fn<void(Refinement)> change)
{
    if (!look)
        look = frame_new<Look>();
    if (change)
        change(Refinement(*look));
}

Id kept(Id id)
{
    // The name is copied into the frame, so the id stays valid after the caller's string is gone.
    return {frame_copy(id.name), id.number};
}

} // namespace

Refinement Refinement::bg(Color color) const
{
    // A plain colour is stored as a gradient with two equal ends, so `fill` needs just one form.
    return bg(Gradient{.from = color, .to = color});
}

Refinement Refinement::bg(Gradient gradient) const
{
    look_->fill = gradient;
    return *this;
}

Refinement Refinement::border_color(Color color) const
{
    look_->border_color = color;
    return *this;
}

Refinement Refinement::color(Color color) const
{
    look_->text_color = color;
    return *this;
}

Refinement Refinement::opacity(float opacity) const
{
    look_->opacity = opacity;
    return *this;
}

Refinement Refinement::shadow(Shadow shadow) const
{
    // The list is optional and must exist before it is read. Calls add up here, whereas `shadows`
    // replaces the whole list.
    if (!look_->shadows)
        look_->shadows.emplace();
    frame_append(*look_->shadows, shadow);
    return *this;
}

Refinement Refinement::shadows(Items<Shadow> shadows) const
{
    // An empty list is stored too, which is not the same as a list that was never set.
    look_->shadows = frame_copy<Shadow>(shadows);
    return *this;
}

Element Element::bg(Color color) const
{
    // The temporary `Refinement` writes to the node's own look, so the change outlasts it.
    Refinement(node_->look).bg(color);
    return *this;
}

Element Element::bg(Gradient gradient) const
{
    Refinement(node_->look).bg(gradient);
    return *this;
}

Element Element::border_color(Color color) const
{
    Refinement(node_->look).border_color(color);
    return *this;
}

Element Element::color(Color color) const
{
    Refinement(node_->look).color(color);
    return *this;
}

Element Element::opacity(float opacity) const
{
    Refinement(node_->look).opacity(opacity);
    return *this;
}

Element Element::shadow(Shadow shadow) const
{
    Refinement(node_->look).shadow(shadow);
    return *this;
}

Element Element::shadows(Items<Shadow> shadows) const
{
    Refinement(node_->look).shadows(shadows);
    return *this;
}

Element Element::border(float width, Color color) const
{
    return border(width, width, width, width, color);
}

Element Element::border(float top, float right, float bottom, float left, Color color) const
{
    // The widths belong to the outline and the colour to the look, so a hover look can change the
    // colour and leave the widths alone.
    node_->outline.border = {top, right, bottom, left};
    return border_color(color);
}

Element Element::dashed() const
{
    node_->outline.dashed = true;
    return *this;
}

Element Element::radius(float all) const
{
    return radius(all, all, all, all);
}

Element Element::radius(float top_left, float top_right, float bottom_right, float bottom_left) const
{
    node_->outline.radii = {top_left, top_right, bottom_right, bottom_left};
    return *this;
}

Element Element::clip() const
{
    node_->clips = true;
    return *this;
}

Element Element::font(Family family) const
{
    node_->text_changes.family = family;
    return *this;
}

Element Element::font_size(float size) const
{
    node_->text_changes.size = size;
    return *this;
}

Element Element::weight(int weight) const
{
    node_->text_changes.weight = weight;
    return *this;
}

Element Element::italic() const
{
    node_->text_changes.italic = true;
    return *this;
}

Element Element::underline() const
{
    node_->text_changes.underline = true;
    return *this;
}

Element Element::line_height(float pixels) const
{
    node_->text_changes.line_height = pixels;
    return *this;
}

Element Element::nowrap() const
{
    node_->text_changes.nowrap = true;
    return *this;
}

Element Element::ellipsis(int lines) const
{
    node_->text_changes.ellipsis = lines;
    return *this;
}

Element Element::text_align(Align align) const
{
    node_->text_changes.align = align;
    return *this;
}

Element Element::id(Id id) const
{
    node_->id = kept(id);
    return *this;
}

Element Element::group(Id group) const
{
    node_->behave().group = kept(group);
    return *this;
}

Element Element::group_hover(Id group, Fn<void(Refinement)> change) const
{
    // A node follows one group at a time: a second call replaces the group but goes on refining
    // the same look.
    node_->behave().hovered_group = kept(group);
    refine(node_->behave().group_hover, change);
    return *this;
}

Element Element::hover(Fn<void(Refinement)> change) const
{
    refine(node_->behave().hover, change);
    return *this;
}

Element Element::pressed(Fn<void(Refinement)> change) const
{
    refine(node_->behave().pressed, change);
    return *this;
}

Element Element::animate(Id id, Motion motion, Fn<void(Element, float)> animator) const
{
    // Animations are appended, so an element can have several. The animator is stored here and not
    // yet called.
    frame_append(node_->animations, {kept(id), motion, animator});
    return *this;
}

} // namespace toolkit
