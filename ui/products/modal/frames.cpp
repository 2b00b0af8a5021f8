/*
 * Draws the background of a modal's panel for each game as a stack of absolute layers. `frame`
 * picks the game's function by product; that function lays a glow, the bevelled rim, a fill that
 * hides the rim's middle, and then pictures and ornaments on top. Later children cover earlier
 * ones, so the order of the lists is part of the look. Insets are measured from the panel's edge,
 * so the size passed in must be the panel's real size. Pictures come from the `ModalTextureCache`,
 * and the dressing chooses between the normal and the alarm look.
 */
#include "ui/products/modal/frames.h"

#include "toolkit/canvas.h"

#include <array>
#include <cmath>

namespace ui::modal {

using namespace toolkit;

namespace {

/// The metal rim of a frame: light at its top and bottom, darkest half way down.
struct Rim {
    // Distance from the panel's edge to the rim's outer edge. The rim has no width of its own: it
    // shows as far as the fill above it leaves it uncovered, so 6 with a fill at 11 gives 5 pixels
    // of metal.
    float inset;
    float radius;
    float edge; ///< the part of the height over which `light` turns into `mid`
    Color light, mid, dark;
};

Element layer(float inset)
{
    return div().absolute().inset(inset);
}

Element picture_layer(Image picture, Rect place)
{
    return image(std::move(picture)).absolute().left(place.x).top(place.y).size(place.w, place.h);
}

Rect inside(Size panel, float inset)
{
    // Shrinks the panel's rectangle by the inset on each side: 540 by 250 with an inset of 15
    // gives 510 by 220 at (15, 15).
    return Rect{0, 0, panel.w, panel.h}.inset(inset);
}

/// The glow around a rim. A shadow is not drawn under its own box, so the box has the size of the rim.
Element glow_layer(Rim const& rim, Shadow near, Shadow far)
{
    // The spread undoes the inset, so the glow reaches the panel's edge at full size before the
    // blur carries it further. Both shadows are copies, and a spread given by the caller is
    // overwritten.
    near.spread = far.spread = rim.inset;
    return layer(rim.inset).radius(rim.radius).shadows({near, far});
}

Element bevel_bands(Size panel, Rim const& rim)
{
    // Four bands are stacked over the whole height inside the rim's inset. For a panel 250 high
    // with an inset of 6 and an edge of 0.06, the height is 238 and the bands meet at 14, 119 and
    // 224. Neighbours compute their common end from the same value, so they round to the same
    // pixel.
    float const height = inside(panel, rim.inset).h;
    auto const band = [height](float start, float end, Color top, Color bottom) {
        // Bands end on whole pixels, so that they neither leave a seam nor overlap while the panel is translucent.
        float const from = std::round(height * start), to = std::round(height * end);
        return div().absolute().left(0).right(0).top(from).h(to - from).bg(Gradient{.from = top, .to = bottom});
    };
    // The bands are plain rectangles, so the clip is what gives them the rim's rounded corners.
    return layer(rim.inset)
        .radius(rim.radius)
        .clip()
        .children({
            band(0, rim.edge, rim.light, rim.mid),
            band(rim.edge, 0.5f, rim.mid, rim.dark),
            band(0.5f, 1 - rim.edge, rim.dark, rim.mid),
            band(1 - rim.edge, 1, rim.mid, rim.light),
        });
}

/// A bright line that straddles the outer edge of a rim.
Element rim_outline(Rim const& rim, Color color)
{
    constexpr float width = 1.5f;
    // Half of the line lies outside the rim: for an inset of 6 the layer starts at 5.25 and the
    // line ends at 6.75. A round corner grows by the same half width, from 16 to 16.75, to stay
    // parallel to the rim; a square corner stays square.
    return layer(rim.inset - width / 2).radius(rim.radius > 0 ? rim.radius + width / 2 : 0).border(width, color);
}

/// A trapezoid centred on `x`, with its wide side at `wide_y` and its narrow side at `narrow_y`.
std::array<Point, 4> trapezoid(float x, float wide, float wide_y, float narrow, float narrow_y)
{
    // The order is wide left, narrow left, narrow right, wide right, whether the shape points up
    // or down. `paint_notch` picks its edges by these indices.
    return {{{x - wide / 2, wide_y}, {x - narrow / 2, narrow_y}, {x + narrow / 2, narrow_y}, {x + wide / 2, wide_y}}};
}

namespace glass {

struct Palette {
    Color near_glow, far_glow;
    Rim rim;
    Color fill, border;
};

constexpr Palette calm{
    .near_glow = rgba(0x2f66cc47),
    .far_glow = rgba(0x2f66cc17),
    .rim = {6, 16, 0.06f, rgb(0x4383dc), rgb(0x336cc6), rgb(0x264f9e)},
    .fill = rgb(0x05090f),
    .border = rgba(0x5a8cd873),
};
constexpr Palette alarm{
    .near_glow = rgba(0xf0a0304d),
    .far_glow = rgba(0xf0a03014),
    .rim = {6, 16, 0.12f, rgb(0xf0a030), rgb(0xb86e18), rgb(0x5e3410)},
    .fill = rgb(0x0a0602),
    .border = rgba(0xf0a03080),
};
constexpr Color outline = rgb(0x6f9ce2);
constexpr Color tab_edge = rgb(0x79a6e6);
constexpr Color notch_fill = rgb(0x04060a);
constexpr Color notch_edge = rgb(0xffc25e);

void paint_tabs(Painter& painter, Rect bounds)
{
    // The wide sides lie 6 pixels from the panel's edge, which is the inset of the calm rim, so
    // the tabs seem to grow out of the metal. The lower tab mirrors the upper one, and its
    // gradient is reversed to keep the outline's colour on the outside.
    auto const top = trapezoid(bounds.center().x, 136, bounds.y + 6, 112, bounds.y + 15);
    auto const bottom = trapezoid(bounds.center().x, 136, bounds.bottom() - 6, 112, bounds.bottom() - 15);
    painter.fill(top, Gradient{.from = outline, .to = calm.rim.mid});
    painter.fill(bottom, Gradient{.from = calm.rim.mid, .to = outline});
    painter.stroke(top, 1, tab_edge, Ends::Closed);
    painter.stroke(bottom, 1, tab_edge.with_alpha(0.75f), Ends::Closed);
}

void paint_notch(Painter& painter, Rect bounds)
{
    // The fill begins one pixel further out than the rim, at 5 instead of 6, and so covers the
    // rim's edge across the notch. It is painted first, because the strokes go on top of it.
    painter.fill(trapezoid(bounds.center().x, 160, bounds.y + 5, 140, bounds.y + 16), notch_fill);
    auto const edge = trapezoid(bounds.center().x, 160, bounds.y + 6, 140, bounds.y + 16);
    // The narrow side and the two slanted sides get a line. The wide side, between points 0 and 3,
    // stays open towards the edge of the panel.
    painter.stroke({edge[1], edge[2]}, 1.5f, notch_edge);
    painter.stroke({edge[0], edge[1]}, 2, notch_edge);
    painter.stroke({edge[3], edge[2]}, 2, notch_edge);
}

} // namespace glass

namespace console {

constexpr Color red = rgb(0x9b1a12);
constexpr Rim rim{8, 2, 0.12f, rgb(0xc93a2c), red, rgb(0x6b140d)};
constexpr Color fill = rgb(0x020202);
constexpr Color alarm_fill = rgb(0x0a0505);

} // namespace console

namespace stone {

constexpr Color gold = rgb(0xe8c874);
constexpr Rim rim{8, 0, 0.08f, rgb(0x8a6d3b), rgb(0x5e4a26), rgb(0x3a2d18)};
constexpr Color fill = rgb(0x0f0a06);
// As in `glow_layer`, the spread makes up for the inset of the layer that casts the shadow, so
// before blur and offset the shadow is as large as the panel.
constexpr Shadow alarm_shadow{.color = rgba(0x00000099), .dy = 8, .blur = 30, .spread = rim.inset};
constexpr float stud_inset = 4;

Element stud()
{
    return div().absolute().size(9, 9).bg(rim.mid).border(2, gold);
}

} // namespace stone
} // namespace

Element sc2_frame(Size panel, ModalTextureCache& textures, Dressing dressing)
{
    auto const& palette = dressing == Dressing::Alarm ? glass::alarm : glass::calm;
    // The strips lie inside the fill, which starts at 11. In a panel of 540 by 250 each is 510
    // wide and 58 high; the upper one starts at y = 15 and the lower one at 235 - 58 = 177.
    auto const strip = [area = inside(panel, 15), &textures, dressing](StripEdge edge) {
        float const height = modal_pixels::strip_height;
        float const top = edge == StripEdge::Top ? area.y : area.bottom() - height;
        return picture_layer(textures.sc2_strip(area.w, edge, dressing), {area.x, top, area.w, height});
    };
    auto const frame = div().cover().children({
        glow_layer(palette.rim, {.color = palette.near_glow, .blur = 26}, {.color = palette.far_glow, .blur = 70}),
        bevel_bands(panel, palette.rim),
        layer(11).radius(11).bg(palette.fill).border(1, palette.border),
        strip(StripEdge::Top),
    });
    // An alarm has light at the top alone and a notch there. The calm frame adds the lower strip,
    // then the outline, and the tabs last so that they cover the outline where they meet it.
    if (dressing == Dressing::Alarm)
        return frame.child(canvas(glass::paint_notch).cover());
    return frame.children(
        {strip(StripEdge::Bottom), rim_outline(palette.rim, glass::outline), canvas(glass::paint_tabs).cover()});
}

Element scr_frame(Size panel, ModalTextureCache& textures, Dressing dressing)
{
    using console::red;
    // The fill starts at 10 and the rim at 8, which leaves two pixels of rim in sight. The thin
    // line at 16 is drawn inside the fill.
    auto const frame = div().cover().children({
        glow_layer(console::rim, {.color = red.with_alpha(0.25f), .blur = 24},
                   {.color = red.with_alpha(0.08f), .blur = 60}),
        bevel_bands(panel, console::rim),
        layer(10).bg(dressing == Dressing::Alarm ? console::alarm_fill : console::fill),
        layer(16).border(1, red.with_alpha(0.5f)),
    });
    // The scan lines are added last and start at 14, so they run over both the fill and the thin
    // line at 16. The picture is one pixel wide in its source and is stretched to the screen's
    // width.
    if (auto const screen = inside(panel, 14); dressing == Dressing::Alarm)
        frame.child(picture_layer(textures.alarm_scanlines(screen.h), screen));
    return frame;
}

Element wc3_frame(Size panel, ModalTextureCache& textures, Dressing dressing)
{
    using stone::gold, stone::stud, stone::stud_inset;
    // One pixel further in than the fill at 15, so that the picture leaves the fill's border
    // visible.
    auto const wall = inside(panel, 16);
    // The studs follow the rim's outline because they cover its corners: a stud of 9 pixels at 4
    // has its middle at 8.5, close to the rim's corner at 8. Without an alarm, an empty element
    // takes the place of the heavy shadow.
    return div().cover().children({
        glow_layer(stone::rim, {.color = gold.with_alpha(0.18f), .blur = 24},
                   {.color = gold.with_alpha(0.06f), .blur = 60}),
        dressing == Dressing::Alarm ? layer(stone::rim.inset).shadow(stone::alarm_shadow) : Element{},
        bevel_bands(panel, stone::rim),
        layer(15).bg(stone::fill).border(1, gold.with_alpha(0.45f)),
        picture_layer(textures.wc3_panel(wall.w, wall.h, dressing), wall),
        rim_outline(stone::rim, gold),
        stud().left(stud_inset).top(stud_inset),
        stud().right(stud_inset).top(stud_inset),
        stud().left(stud_inset).bottom(stud_inset),
        stud().right(stud_inset).bottom(stud_inset),
    });
}

Element frame(ProductKind product, Size panel, ModalTextureCache& textures, Dressing dressing)
{
    // The entries must follow the order of `index_of`. The type is taken from `sc2_frame`, so the
    // three functions need the same signature.
    constexpr PerProduct<decltype(&sc2_frame)> frames{sc2_frame, scr_frame, wc3_frame};
    return frames[index_of(product)](panel, textures, dressing);
}

Element sc2_alarm_stripes(float width, ModalTextureCache& textures)
{
    // The cache rounds the width to whole pixels to find a picture, while the element keeps the
    // exact width that was asked for.
    return image(textures.hazard_stripes(width)).size(width, modal_pixels::stripes_height).fixed().opacity(0.85f);
}

} // namespace ui::modal
