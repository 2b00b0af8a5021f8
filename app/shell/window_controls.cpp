/*
 * Builds the window's minimise, maximise-or-restore and close buttons as one row, and a drag strip
 * that carries this row at its top right. A button pairs a glyph function with an area and a set
 * of colours. The glyph is painted on a small canvas in the current text colour, so the row's
 * colour and the hover look reach it without a colour parameter.
 */
#include "app/shell/window_controls.h"

#include "toolkit/canvas.h"

#include <cmath>

namespace app {

using namespace toolkit;

namespace {

// Three buttons share 138, so one is 46 wide.
constexpr float button_width = window_controls_width / 3;
constexpr float glyph_size = 10;
constexpr Color glyph_color = rgb(0xc8d7ea);

struct ButtonColors {
    Color hovered, pressed, hovered_glyph;
};

constexpr ButtonColors plain{rgb(0x1a2c3e), rgb(0x27435e), glyph_color};
constexpr ButtonColors closing{rgb(0xe81123), rgb(0xb50d1d), rgb(0xffffff)};

/// Draws a glyph into a square whose edges run through the middle of pixels, so that its lines stay sharp.
using Glyph = void (*)(Painter&, Rect square);

void line(Painter& painter, Items<Point> points, Ends ends = Ends::Open)
{
    painter.stroke(points, 1, painter.text_color(), ends);
}

void dash(Painter& painter, Rect square)
{
    // Undoes the half-pixel inset to fill whole pixels. For an icon at 0, 0 the square runs from
    // 0.5 to 9.5 and its centre is 5, so the dash fills x 0 to 10 and y 5 to 6.
    painter.rect({square.x - 0.5f, std::floor(square.center().y), glyph_size, 1}, painter.text_color());
}

void box(Painter& painter, Rect r)
{
    line(painter, {{r.x, r.y}, {r.right(), r.y}, {r.right(), r.bottom()}, {r.x, r.bottom()}}, Ends::Closed);
}

void stacked_boxes(Painter& painter, Rect r)
{
    constexpr float shift = 2;
    // The front box gives up 2 at the top and right. In a square from 0.5 to 9.5 it spans x 0.5 to
    // 7.5 and y 2.5 to 9.5. The open line below adds the visible part of the back box, from 2.5,
    // 0.5 over the corner 9.5, 0.5 down to 9.5, 7.5.
    box(painter, r.inset({.top = shift, .right = shift}));
    line(painter, {{r.x + shift, r.y}, {r.right(), r.y}, {r.right(), r.bottom() - shift}});
}

void cross(Painter& painter, Rect square)
{
    // Diagonals gain nothing from half-pixel edges, so this goes back to the full 10 by 10 icon.
    auto const r = square.inset(-0.5f);
    line(painter, {{r.x, r.y}, {r.right(), r.bottom()}});
    line(painter, {{r.right(), r.y}, {r.x, r.bottom()}});
}

Element window_control_button(Id id, Glyph glyph, Area area, ButtonColors colors)
{
    auto const icon = canvas([glyph](Painter& painter, Rect bounds) {
        // Centring can leave the canvas at a fraction, such as 12.5. Rounding down to 12 first
        // makes the inset edge land on 12.5, the middle of a pixel.
        glyph(painter, Rect{std::floor(bounds.x), std::floor(bounds.y), glyph_size, glyph_size}.inset(0.5f));
    });
    return div()
        .id(id)
        .area(area)
        .w(button_width)
        .row()
        .center()
        .hover([colors](Refinement look) { look.bg(colors.hovered).color(colors.hovered_glyph); })
        .pressed([colors](Refinement look) { look.bg(colors.pressed); })
        .child(icon.size(glyph_size, glyph_size));
}

} // namespace

Element render_window_controls(Window const& window, float bar_height)
{
    auto const row = div().id("windows-window-controls").row().h(ui::top_bar_height).fixed().color(glyph_color);
    auto const middle = window.maximized()
                            ? window_control_button("restore-window", stacked_boxes, Area::Maximise, plain)
                            : window_control_button("maximize-window", box, Area::Maximise, plain);
    // The padding below lifts the glyph but keeps the button's full height. With a bar 8 lower
    // than the top bar, the padding is 8 and the glyph's centre moves up by 4.
    for (auto const button : {window_control_button("minimize-window", dash, Area::Minimise, plain), middle,
                              window_control_button("close-window", cross, Area::Close, closing)})
        row.child(button.pad(0, 0, ui::top_bar_height - bar_height, 0));
    return row;
}

Element bare_title_bar(Window const& window, float bar_height)
{
    return div()
        .id("bare-title-bar")
        .absolute()
        .top(0)
        .left(0)
        .right(0)
        .h(ui::top_bar_height)
        .area(Area::Drag)
        .occlude()
        .child(render_window_controls(window, bar_height).absolute().top(0).right(0));
}

} // namespace app
