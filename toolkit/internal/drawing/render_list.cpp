/*
 * Turns drawing calls into GSK render nodes, collected in a stack of layers with one layer for
 * each open clip. Plain boxes and solid borders become GSK's own nodes. Pictures, shadows, dashed
 * borders, strokes and fills are drawn with Cairo around the origin, cached in the renderer under
 * a key of bytes, and reused at other places. Opacity stays out of the cached drawings: add()
 * applies it to the finished node, while nodes built directly from colours have it in their
 * colours and go through add_as_it_is().
 */
#include "toolkit/internal/drawing/render_list.h"

#include "toolkit/internal/drawing/picture.h"
#include "toolkit/internal/drawing/renderer.h"
#include "toolkit/internal/drawing/shaped_text.h"

#include <cmath>
#include <numbers>

namespace toolkit {
namespace {

constexpr float miter_limit = 4;
/// A picture drawn larger than this is stretched by the renderer.
constexpr float longest_scaled_side = 4096;
/// Multiples of the border's width.
constexpr double dash_length = 3, dash_gap = 2;

/// Tells the kinds of cached drawings apart.
enum class Drawing : uint8_t { Picture, StandIn, Shadow, Stroke, Fill, Dashes };

/// Points relative to a whole pixel near them, so that a moved path keeps its cache key.
struct Polygon {
    Point origin;
    Rect bounds;
    std::vector<Point> points;

    // Needs at least one point, which the callers ensure by their own minimum counts.
    explicit Polygon(std::span<Point const> absolute)
    {
        auto const [left, right] = std::ranges::minmax(absolute, {}, &Point::x);
        auto const [top, bottom] = std::ranges::minmax(absolute, {}, &Point::y);
        // Rounding down keeps the fraction in the points. A point at 10.25 is stored as 0.25 with
        // origin 10, and after a move by one pixel as 0.25 with origin 11, so the key is the same.
        // A move by half a pixel changes the key.
        origin = {std::floor(left.x), std::floor(top.y)};
        bounds = {left.x - origin.x, top.y - origin.y, right.x - left.x, bottom.y - top.y};
        for (Point point : absolute)
            points.push_back({point.x - origin.x, point.y - origin.y});
    }

    Rect pixels_within(float reach) const
    {
        // Starts at 0 because the bounds begin within the first pixel. With a right edge at 7.5
        // and a reach of 4, the area runs from -4 to 12.
        return Rect{0, 0, std::ceil(bounds.right()), std::ceil(bounds.bottom())}.inset(-std::ceil(reach));
    }

    // `look` has to hold every value besides the points that affects the drawing. An equal key
    // brings back the old drawing without calling `draw`.
    std::string key(Drawing kind, auto const&... look) const
    {
        std::string bytes;
        append_to_key(bytes, kind, look...);
        for (Point point : points)
            append_to_key(bytes, point);
        return bytes;
    }

    void trace(cairo_t* cairo) const
    {
        // With no current point, the first cairo_line_to only sets the start.
        for (Point point : points)
            cairo_line_to(cairo, point.x, point.y);
    }
};

void set_source(cairo_t* cairo, Color color)
{
    GdkRGBA const rgba = render::to_rgba(color);
    gdk_cairo_set_source_rgba(cairo, &rgba);
}

void set_source(cairo_t* cairo, Gradient gradient, Rect bounds)
{
    auto const [from, to] = render::gradient_line(bounds, gradient);
    Owned<cairo_pattern_t, cairo_pattern_destroy> const pattern(
        cairo_pattern_create_linear(from.x, from.y, to.x, to.y));
    for (auto const& [offset, color] : {std::pair{0., gradient.from}, std::pair{1., gradient.to}}) {
        GdkRGBA const rgba = render::to_rgba(color);
        cairo_pattern_add_color_stop_rgba(pattern.get(), offset, rgba.red, rgba.green, rgba.blue, rgba.alpha);
    }
    // Cairo takes its own reference, so the pattern may be released on return.
    cairo_set_source(cairo, pattern.get());
}

/// One side of a rounded box, from the middle of the corner before it to the middle of the one after. The sides
/// count clockwise from the top, as the corners do from the upper left.
void trace_side(cairo_t* cairo, Rect box, Radii radii, size_t side)
{
    GskRoundedRect const outline = render::rounded(box, radii);
    constexpr double eighth = std::numbers::pi / 4;
    for (size_t half = 0; half < 2; ++half) {
        // Wraps round: the left side, 3, ends at corner 0.
        size_t const corner = (side + half) % radii.size();
        float const radius = outline.corner[corner].width;
        bool const on_right = corner == GSK_CORNER_TOP_RIGHT || corner == GSK_CORNER_BOTTOM_RIGHT;
        bool const below = corner >= GSK_CORNER_BOTTOM_RIGHT;
        // Cairo's angles run clockwise from the right, as y points down. The top side covers 225
        // to 270 degrees at the upper left corner, then 270 to 315 at the upper right. cairo_arc
        // joins the two arcs with the straight edge.
        double const start = eighth * static_cast<double>(5 + 2 * side + half);
        cairo_arc(cairo, on_right ? box.right() - radius : box.x + radius,
                  below ? box.bottom() - radius : box.y + radius, radius, start, start + eighth);
    }
}

// This is the order of gsk_border_node_new, and of the sides in trace_side().
std::array<float, 4> clockwise(Edges edges)
{
    return {edges.top, edges.right, edges.bottom, edges.left};
}

} // namespace

// For nodes whose opacity is already applied. Empty nodes are dropped here, so callers needn't
// check what they built.
void RenderList::add_as_it_is(RenderNode node)
{
    if (node)
        layers_.back().nodes.push_back(std::move(node));
}

void RenderList::add(RenderNode node)
{
    add_as_it_is(render::faded(std::move(node), ink.opacity));
}

void RenderList::add_drawing(std::string const& key, Point origin, Rect bounds,
                             std::function<void(cairo_t*)> const& draw)
{
    // A new key creates an empty entry, which is filled at once. `draw` runs only during this
    // call, so it may refer to the caller's locals.
    render::Movable& drawing = renderer_.drawings[key];
    if (!drawing)
        drawing = render::Movable(render::drawn(bounds, draw));
    add(drawing.at(origin));
}

void RenderList::clip(Rect bounds, Radii radii)
{
    layers_.push_back({bounds, radii, {}});
}

void RenderList::unclip()
{
    // The bottom layer is the frame itself, which finish() reads, so a surplus unclip() is
    // ignored.
    if (layers_.size() == 1)
        return;
    // Taken off the stack first, so that the clipped group goes to the layer below. Its nodes are
    // already faded, and add() would fade them twice.
    Layer const layer = std::move(layers_.back());
    layers_.pop_back();
    add_as_it_is(render::clipped(render::group(layer.nodes), layer.clip, layer.radii));
}

// `depth` comes from clip_depth() and is at least 1. The bottom layer is never removed, so the
// loop couldn't reach 0.
void RenderList::unclip_to(size_t depth)
{
    while (layers_.size() > depth)
        unclip();
}

void RenderList::rect(Rect bounds, Color color, float radius)
{
    rect(bounds, Gradient{.from = color, .to = color}, radius);
}

void RenderList::rect(Rect bounds, Gradient gradient, float radius)
{
    rect(bounds, gradient, Radii{radius, radius, radius, radius});
}

void RenderList::rect(Rect bounds, Gradient gradient, Radii radii)
{
    // Fading the colours saves an opacity node around the box.
    gradient.from = gradient.from.fade(ink.opacity);
    gradient.to = gradient.to.fade(ink.opacity);
    RenderNode node = render::filled(bounds, gradient);
    add_as_it_is(radii == Radii{} ? std::move(node) : render::clipped(std::move(node), bounds, radii));
}

// Without a graphics device, GSK would blur a shadow again for each frame that changes anything near it. So its pixels
// are cached. Cached drawing commands would contain clips, which crash Cairo when replayed outside the redrawn area.
void RenderList::shadow(Rect bounds, Radii radii, Shadow shadow)
{
    if (shadow.color.alpha() == 0 || bounds.empty())
        return;
    auto const& [color, dx, dy, blur, spread, inset] = shadow;
    // The fraction of the position stays in the outline and so in the key. A shadow moved by whole
    // pixels reuses its drawing.
    Point const corner{std::floor(bounds.x), std::floor(bounds.y)};
    GdkRGBA const rgba = render::to_rgba(color);
    GskRoundedRect const outline =
        render::rounded({bounds.x - corner.x, bounds.y - corner.y, bounds.w, bounds.h}, radii);
    auto const make = inset ? gsk_inset_shadow_node_new : gsk_outset_shadow_node_new;
    // This node is made even when the drawing is cached, because its bounds are needed. Otherwise
    // it serves only to draw the mask below.
    RenderNode const node(make(&outline, &rgba, dx, dy, spread, std::max(blur, 0.f)));
    Rect const box = render::pixels_of(node);
    std::string key;
    // The scale belongs to the key because the mask is made of device pixels.
    append_to_key(key, Drawing::Shadow, outline, color, dx, dy, blur, spread, inset, renderer_.scale);
    add_drawing(key, corner, box, [&](cairo_t* cairo) {
        float const scale = renderer_.scale;
        Surface const shape(cairo_image_surface_create(CAIRO_FORMAT_A8, static_cast<int>(std::ceil(box.w * scale)),
                                                       static_cast<int>(std::ceil(box.h * scale))));
        cairo_surface_set_device_scale(shape.get(), scale, scale);
        // Puts the upper left of `box` on the mask's first pixel: with x = -12 and a scale of 2,
        // the offset is 24. cairo_mask_surface honours the offset, so the mask lands back on
        // `box`.
        cairo_surface_set_device_offset(shape.get(), -box.x * scale, -box.y * scale);
        gsk_render_node_draw(node.get(), Cairo(cairo_create(shape.get())).get());
        // The mask already contains the colour's alpha. Using it again here would turn 0.5 into
        // 0.25.
        set_source(cairo, color.with_alpha(1));
        cairo_mask_surface(cairo, shape.get(), 0, 0);
    });
}

void RenderList::border(Rect bounds, Outline const& outline, Color color)
{
    if (outline.dashed)
        return dashed_border(bounds, outline, color);
    GdkRGBA const rgba = render::to_rgba(color.fade(ink.opacity));
    if (rgba.alpha == 0)
        return;
    GskRoundedRect const outer = render::rounded(bounds, outline.radii);
    std::array const colors{rgba, rgba, rgba, rgba};
    add_as_it_is(RenderNode(gsk_border_node_new(&outer, clockwise(outline.border).data(), colors.data())));
}

void RenderList::dashed_border(Rect bounds, Outline const& outline, Color color)
{
    // Placed at 0, 0, so that equal borders share one drawing wherever they are.
    Rect const box{0, 0, bounds.w, bounds.h};
    std::string key;
    append_to_key(key, Drawing::Dashes, box, outline.border, outline.radii, color);
    add_drawing(key, {bounds.x, bounds.y}, box, [&](cairo_t* cairo) {
        set_source(cairo, color);
        auto const widths = clockwise(outline.border);
        for (size_t side = 0; side < widths.size(); ++side) {
            // Dashes of length 0 would put the Cairo context into an error state, and the other
            // sides would be lost.
            if (widths[side] <= 0)
                continue;
            std::array const dashes{dash_length * widths[side], dash_gap * widths[side]};
            // A side 2 wide has dashes of 6 and gaps of 4. The offset of 1 starts it inside a
            // dash, so 5 of the first dash remain.
            cairo_set_dash(cairo, dashes.data(), dashes.size(), widths[side] / 2);
            cairo_set_line_width(cairo, widths[side]);
            // Cairo centres a stroke on its path. Half the width inwards keeps the whole stroke
            // inside the box.
            trace_side(cairo, box.inset(widths[side] / 2), outline.radii, side);
            cairo_stroke(cairo);
        }
    });
}

// A picture is scaled once to the pixels that it covers. GSK's own texture nodes shrink without filtering on a GPU, and
// without a GPU convert the whole picture at every draw.
void RenderList::image(Rect target, Image const& image, Tone tone)
{
    Point const corner{std::round(target.x), std::round(target.y)};
    // Both edges are rounded, not the width, so that neighbours which share an edge still meet.
    // From 10.4 with a width of 20.4, the box runs from 10 to 31.
    Rect const box{0, 0, std::round(target.right()) - corner.x, std::round(target.bottom()) - corner.y};
    auto const source = source_of(image);
    if (!source || box.empty())
        return;
    // A side of 3000 at scale 2 would need 6000 pixels. It gets 4096 and is stretched.
    auto const on_screen = [this](float side) { return std::min(side * renderer_.scale, longest_scaled_side); };
    Size const pixels{on_screen(box.w), on_screen(box.h)};
    std::string key;
    append_to_key(key, Drawing::Picture, image.picture->serial(), *source, box, tone, renderer_.scale);
    // A sharp drawing in the cache is used without decoding again. Otherwise, if the pixels aren't
    // ready, the blurred drawing gets a key of its own. The plain key stays empty, so the sharp
    // drawing is made in a later frame, once prepare() succeeds.
    if (!renderer_.drawings[key] && !image.picture->prepare(*source, pixels))
        append_to_key(key, Drawing::StandIn);
    add_drawing(key, corner, box, [&](cairo_t* cairo) {
        Surface const surface = image.picture->scaled(*source, pixels);
        if (tone == Tone::Grey)
            drain_color(surface.get());
        // The surface has device pixels, the box has units: 200 pixels for a box 100 wide are
        // drawn at 0.5.
        cairo_scale(cairo, box.w / size_of(surface.get()).w, box.h / size_of(surface.get()).h);
        cairo_set_source_surface(cairo, surface.get(), 0, 0);
        cairo_paint(cairo);
    });
}

void RenderList::line(ShapedLine const& shaped, Point origin)
{
    // The cast isn't checked, so the line must be a SingleLine.
    auto const& line = static_cast<SingleLine const&>(shaped);
    painted_lines_.append(painted_lines_.empty() ? "" : " ").append(line.text());
    add(line.paint({std::round(origin.x), std::round(origin.y)}));
}

void RenderList::stroke(Items<Point> points, float width, Color color, Ends ends)
{
    if (points.size() < 2 || width <= 0)
        return;
    Polygon const polygon(points);
    // A mitre reaches at most the limit times half the width from its corner, 6 for a width of 3.
    // Cairo bevels sharper corners because the same limit is set below.
    Rect const bounds = polygon.pixels_within(width * miter_limit / 2);
    add_drawing(polygon.key(Drawing::Stroke, width, color, ends), polygon.origin, bounds, [&](cairo_t* cairo) {
        polygon.trace(cairo);
        if (ends == Ends::Closed)
            cairo_close_path(cairo);
        set_source(cairo, color);
        cairo_set_line_width(cairo, width);
        cairo_set_miter_limit(cairo, miter_limit);
        cairo_stroke(cairo);
    });
}

void RenderList::fill(Items<Point> points, Color color)
{
    fill(points, Gradient{.from = color, .to = color});
}

void RenderList::fill(Items<Point> points, Gradient gradient)
{
    if (points.size() < 3)
        return;
    Polygon const polygon(points);
    // cairo_fill closes the shape itself, so the points needn't repeat the first one. One spare
    // pixel surrounds it.
    add_drawing(polygon.key(Drawing::Fill, gradient), polygon.origin, polygon.pixels_within(1), [&](cairo_t* cairo) {
        polygon.trace(cairo);
        // The gradient spans the exact bounds of the points, not the enlarged pixel area.
        set_source(cairo, gradient, polygon.bounds);
        cairo_fill(cairo);
    });
}

} // namespace toolkit
