/*
 * Draws the two toggle buttons, with icons made of paths instead of images. Both buttons take
 * their border, ground and pointer looks from `toggle_button_frame` and put a canvas inside it.
 * The canvas is given a draw function that receives a painter and the bounds, and a `Pen` maps the
 * icon's own coordinates to those bounds. The social button also carries a badge with the number
 * of friends online.
 */
#include "ui/products/wc3/toggles.h"

#include "toolkit/canvas.h"
#include "toolkit/path.h"
#include "ui/foundation/fonts.h"
#include "ui/products/wc3/palette.h"

namespace ui::wc3 {

using namespace toolkit;

namespace {

constexpr Gradient resting_ground{.from = palette::stone_lit, .to = palette::stone};
constexpr Gradient hovered_ground{.from = rgb(0x241808), .to = rgb(0x140d06)};
constexpr Color badge_ground = rgb(0xf0a030), badge_edge = rgb(0xffc25e), badge_text = rgb(0x140d05);

/// Paints paths that were drawn for a canvas `design_width` wide, scaled to the real bounds.
class Pen {
public:
    // The scale comes from the width alone, so that shapes keep their proportions: 18 pixels for a
    // design 20 wide give 0.9. The pen holds a reference to the painter and must not outlive it.
    Pen(Painter& painter, Rect bounds, float design_width)
        : painter_(painter), origin_{bounds.x, bounds.y}, scale_(bounds.w / design_width)
    {}

    void stroke(Path const& path, float width, Color color, Ends ends = Ends::Open) const
    {
        // The line width shrinks with the path: at a scale of 0.9, a width of 1.5 becomes 1.35.
        painter_.stroke(path.placed(origin_, scale_), width * scale_, color, ends);
    }

    void fill(Path const& path, Color color) const { painter_.fill(path.placed(origin_, scale_), color); }

private:
    Painter& painter_;
    Point origin_;
    float scale_;
};

void draw_wc3_social_icon(Painter& painter, Rect bounds)
{
    // On the canvas of 18 by 16 the scale is 18 / 22, about 0.82, so the height holds about 19.6
    // units. The lowest points of the icon, at 17.5, still fit.
    Pen const pen(painter, bounds, 22);
    pen.stroke(Path::circle({8, 6}, 3), 1.5f, palette::gold, Ends::Closed);
    pen.stroke(
        Path{{2.5, 17.5}}.cubic_to({2.5, 13.5}, {5, 11.5}, {8, 11.5}).cubic_to({11, 11.5}, {13.5, 13.5}, {13.5, 17.5}),
        1.5f, palette::gold);

    pen.stroke(Path::circle({16, 7.5}, 2.3f), 1.3f, palette::text_aside, Ends::Closed);
    pen.stroke(
        Path{{13.5, 16}}.cubic_to({14, 13.5}, {15.5, 12.3}, {17, 12.3}).cubic_to({18.7, 12.3}, {20, 13.7}, {20, 16}),
        1.3f, palette::text_aside);
}

void draw_wc3_clan_icon(Painter& painter, Rect bounds)
{
    Pen const pen(painter, bounds, 20);
    Path const banner{{5.5, 2.5}, {14.5, 2.5}, {14.5, 15}, {10, 18.5}, {5.5, 15}};
    pen.fill(banner, palette::gold.with_alpha(0.14f));
    pen.stroke(banner, 1.5f, palette::gold, Ends::Closed);
    for (auto const& rod : {Path{{3, 2.5}, {17, 2.5}}, Path{{3, 1}, {3, 4}}, Path{{17, 1}, {17, 4}}})
        pen.stroke(rod, 1.5f, palette::gold);
    for (auto const& emblem : {Path{{8.2, 7}, {11.8, 7}}, Path{{10, 7}, {10, 11}}})
        pen.stroke(emblem, 1.3f, palette::gold);
}

Element toggle_button_frame(Id id, bool active)
{
    // `active` changes only the border. Hovering replaces that colour with `edge_lit`, even on an
    // open button.
    return div()
        .id(id)
        .size(42, 34)
        .fixed()
        .row()
        .center()
        .cursor(Cursor::Hand)
        .border(1, active ? palette::gold : palette::edge)
        .bg(resting_ground)
        .hover([](Refinement look) { look.bg(hovered_ground).border_color(palette::edge_lit); })
        .pressed([](Refinement look) { look.border_color(palette::gold_bright); });
}

Element count_badge(size_t count)
{
    // The absolute position takes no room from the icon and lets the badge hang 8 pixels over the
    // top right corner. A long count widens it beyond 15.
    auto const badge = div().absolute().top(-8).right(-8).min_w(15).h(15).pad_x(3).row().center();
    badge.bg(badge_ground).border(1, badge_edge).shadow({.color = badge_ground.with_alpha(0.55f), .blur = 7});
    return badge.font(fonts::body).font_size(8).weight(fonts::bold).color(badge_text).child(std::to_string(count));
}

} // namespace

Element clan_toggle(bool open)
{
    return toggle_button_frame("wc3-clan-toggle", open).child(canvas(draw_wc3_clan_icon).size(18, 18));
}

Element social_toggle(size_t friends_online, bool open)
{
    // The badge is shown for a count of zero too.
    return toggle_button_frame("wc3-social-toggle", open)
        .child(canvas(draw_wc3_social_icon).size(18, 16))
        .child(count_badge(friends_online));
}

} // namespace ui::wc3
