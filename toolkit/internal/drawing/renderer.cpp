/*
 * Paints the scene into one render node and keeps it as the current frame. paint_tree() goes from
 * parent to child: it works out a node's look from its hover and press state, paints the box, then
 * the content, then the children on top. Opacity and text colour are handed down on the way. Clips
 * opened for a node are closed before its next sibling is painted. rasterize() draws the frame
 * kept by the last paint().
 */
#include "toolkit/internal/drawing/renderer.h"

#include "toolkit/internal/drawing/render_list.h"
#include "toolkit/internal/drawing/surface.h"
#include "toolkit/internal/scene/scene.h"

namespace toolkit {
namespace {

/// An opacity below this changes no pixel.
constexpr float invisible = 0.002f;

// Only the fields set in `changes` replace those of `look`. The others keep what an earlier state
// gave them.
void overlay(Look& look, Look const* changes)
{
    if (!changes)
        return;
    auto const take = [&](auto member) {
        if (changes->*member)
            look.*member = changes->*member;
    };
    take(&Look::fill);
    take(&Look::border_color);
    take(&Look::text_color);
    take(&Look::opacity);
    take(&Look::shadows);
}

// The nearest node with this group decides, starting with the node itself. Groups of the same id
// further out are ignored.
bool is_group_hovered(Node const* node, Id group)
{
    while (node && !(node->behaviour && node->behaviour->group == group))
        node = node->parent;
    return node && node->hovered;
}

Look present_look(Node const& node)
{
    // The order below sets the priority: pressed wins over hover, and hover over the group's
    // hover. If pressed sets only a fill, the hover's border colour remains.
    Look look = node.look;
    if (Behaviour const* behaviour = node.behaviour) {
        if (behaviour->hovered_group && is_group_hovered(&node, *behaviour->hovered_group))
            overlay(look, behaviour->group_hover);
        if (node.hovered)
            overlay(look, behaviour->hover);
        if (node.pressed)
            overlay(look, behaviour->pressed);
    }
    return look;
}

void paint_box(Node const& node, Look const& look, RenderList& list)
{
    // Outer shadows come first, even if the box itself isn't visible, because they reach beyond
    // it. Inset shadows must follow the fill, which would cover them, and the border lies on top.
    auto const shadows = look.shadows.value_or(std::span<Shadow const>{});
    Outline const& outline = node.outline;
    for (Shadow const& shadow : shadows)
        if (!shadow.inset)
            list.shadow(node.bounds, outline.radii, shadow);
    if (node.visible_bounds().empty())
        return;
    if (look.fill)
        list.rect(node.bounds, *look.fill, outline.radii);
    for (Shadow const& shadow : shadows)
        if (shadow.inset)
            list.shadow(node.bounds, outline.radii, shadow);
    if (look.border_color && outline.border != Edges{})
        list.border(node.bounds, outline, *look.border_color);
}

Radii inner_radii(Outline const& outline)
{
    Edges const& border = outline.border;
    Radii radii = outline.radii;
    for (float& radius : radii)
        radius = std::max(radius - std::max({border.top, border.right, border.bottom, border.left}), 0.f);
    return radii;
}

void paint_tree(Node& node, RenderList::Ink ink, RenderList& list)
{
    Look const look = present_look(node);
    // Opacities multiply: 0.5 inside 0.5 gives 0.25. Values above 1 are capped, so a child never
    // gets more opaque than its parent.
    ink = {ink.opacity * std::min(look.opacity.value_or(1), 1.f), look.text_color.value_or(ink.text_color)};
    // Skips the children too, as they can only be fainter. Written as a negation so that NaN also
    // ends here.
    if (!(ink.opacity > invisible))
        return;
    // The list holds one ink at a time, and each child replaces it. So the node's own box and
    // content must be painted before the children.
    list.ink = ink;
    paint_box(node, look, list);
    if (node.clips && node.visible_bounds().empty())
        return;

    size_t const outer_clips = list.clip_depth();
    if (node.clips)
        list.clip(node.bounds.inset(node.outline.border), inner_radii(node.outline));
    // A box without a size may still have content that sticks out of it.
    if (node.content && !node.bounds.inset(-1).intersection(node.clip).empty()) {
        // The content may leave clips open. Only those are closed after it, as the node's own clip
        // must still hold for the children.
        size_t const own_clips = list.clip_depth();
        Scene::current().enter(node);
        node.content->paint(node, list);
        list.unclip_to(own_clips);
    }
    for (Node* child = node.first_child; child; child = child->next)
        paint_tree(*child, ink, list);
    list.unclip_to(outer_clips);
}

} // namespace

Renderer::Renderer()
{
    // GTK registers the node types when it opens a display. Without a display, asking for any node type registers them.
    g_type_ensure(GSK_TYPE_COLOR_NODE);
}

void Renderer::paint(Node& root)
{
    RenderList list(*this);
    paint_tree(root, {1, root.style.color}, list);
    // paint_tree() has closed its clips by now. finish() reads only the bottom layer, so an open
    // clip would lose its nodes.
    frame_ = list.finish();
    texts.end_frame();
    drawings.end_frame();
}

Pixels Renderer::rasterize(Rect part) const
{
    Surface const surface = blank_surface(static_cast<int>(part.w), static_cast<int>(part.h));
    Cairo const cairo(cairo_create(surface.get()));
    // A new context paints in opaque black, so the frame lies on black and not on transparent
    // pixels. Before the first paint(), the result is all black.
    cairo_paint(cairo.get());
    // Moves the upper left of `part` to pixel 0, 0.
    cairo_translate(cairo.get(), -part.x, -part.y);
    if (frame_)
        gsk_render_node_draw(frame_.get(), cairo.get());
    return to_pixels(surface.get());
}

} // namespace toolkit
