/*
 * Draws the strip at the top of the window, with buttons that pause or clear the capture and the
 * window's own controls. The capture button is built from the paused state at each rendering, so a
 * click only has to change the viewer. The bar is also the area by which the window is dragged.
 * Tooltips are attached where a button is made, click handlers where the bar is put together.
 */
#include "app/protocol_viewer/view/title_bar.h"

#include "app/protocol_viewer/model/protocol_viewer.h"
#include "app/protocol_viewer/view/palette.h"
#include "app/shell/window_controls.h"
#include "toolkit/canvas.h"
#include "ui/foundation/fonts.h"
#include "ui/products/inspector_tooltip.h"

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

constexpr float bar_height = 34;
constexpr Color bar_ground = rgb(0x07111d), band_ground = rgb(0x040a10);

struct ButtonLook {
    Color border, fill, text;
};

constexpr ButtonLook resting{palette::pane_edge, rgba(0x07131c90), rgb(0x8aa2b5)};
constexpr ButtonLook engaged{rgb(0x2d88ac), rgba(0x164f7870), rgb(0xd6efff)};
// Shares the text colour of `engaged`, so a paused button keeps it under the pointer.
constexpr ButtonLook hovered{rgb(0x3aa8d4), rgba(0x164f7850), engaged.text};
constexpr Color pressed_fill = rgba(0x164f78a0);

Element pause_icon()
{
    // Two bars of 2 with a gap of 3 take up 7 of the 13 units, centred.
    auto const bar = [] { return div().size(2, 10).radius(1).bg(resting.text); };
    return div().size(13, 14).row().center().gap(3).child(bar()).child(bar());
}

Element resume_icon()
{
    auto const triangle = canvas([](Painter& painter, Rect box) {
        // Insets leave a margin around the triangle, whose tip lies halfway down the right edge.
        auto const r = box.inset({2, 2, 2, 3});
        // Painted in the current text colour, so the icon follows the button's look, also while
        // hovered.
        painter.fill({{r.x, r.y}, {r.right(), r.center().y}, {r.x, r.bottom()}}, painter.text_color());
    });
    return triangle.size(13, 14);
}

Element clear_icon()
{
    // Equal distances on both sides centre each piece and set its width: in a box of 14, the sides
    // 4, 2 and 3 give 6, 10 and 8 for handle, lid and bin.
    auto const piece = [](float side, float top) { return div().absolute().left(side).right(side).top(top); };
    return div().size(14, 14).children({piece(4, 1).h(1).bg(resting.text), piece(2, 3).h(1).bg(resting.text),
                                        piece(3, 5).bottom(1).radius(1).border(1, resting.text)});
}

// The look sets only the state at rest; hovering and pressing look the same for every button.
Element button(Id id, Element icon, std::string_view label, ButtonLook const& look)
{
    auto const box = div().id(id).h(30).row().center().gap(7).pad_x(10).radius(3).cursor(Cursor::Hand);
    return box.border(1, look.border)
        .bg(look.fill)
        .color(look.text)
        .hover([](Refinement lit) { lit.color(hovered.text).bg(hovered.fill).border_color(hovered.border); })
        .pressed([](Refinement held) { held.bg(pressed_fill).opacity(0.8f); })
        .child(icon.fixed())
        .child(label);
}

Element capture_toggle(bool paused)
{
    // The label names what a click will do, not the current state. Both forms have the same id, so
    // they count as one button when the state changes.
    if (paused)
        return ui::attach_inspector_tooltip(button("protocol-capture-toggle", resume_icon(), "Resume", engaged),
                                            "Resume capture",
                                            "Continue collecting HTTP, BGS, and native protocol records.");
    return ui::attach_inspector_tooltip(button("protocol-capture-toggle", pause_icon(), "Pause", resting),
                                        "Pause capture", "Freeze this record list without disconnecting the client.");
}

Element clear_button()
{
    return ui::attach_inspector_tooltip(button("protocol-capture-clear", clear_icon(), "Clear", resting),
                                        "Clear capture", "Remove the records currently held by this viewer.");
}

} // namespace

Element render_title_bar(ProtocolViewer& viewer)
{
    auto const bar = div().id("protocol-titlebar").area(Area::Drag).h(bar_height).row().center().gap(6).clip();
    // The padding on the right keeps the centred buttons clear of the window controls, which are
    // placed absolutely and take no room in the row.
    bar.pad(0, window_controls_width, 0, 0).border(0, 0, 1, 0, palette::rule).bg(bar_ground);
    bar.font(ui::fonts::eurostile)
        .weight(600)
        .font_size(12)
        .child(capture_toggle(viewer.paused()).on_click([viewer = &viewer] { viewer->toggle_pause(); }))
        .child(clear_button().on_click([viewer = &viewer] { viewer->clear_records(); }))
        .child(render_window_controls(current_window(), bar_height).absolute().top(0).right(0));
    // The strip has its own height and ground, and the bar of height 34 lies inside it.
    return div().h(top_strip_height).fixed().bg(band_ground).child(bar);
}

} // namespace app::protocol_viewer
