/*
 * Builds the empty boxes of a window made of panes, with their colours, sizes and layout already
 * set. Each call returns a new element, which the caller fills and may restyle. The colours stay
 * private to these functions, except for the border colour, which callers need for the sides they
 * name themselves.
 */
#include "ui/patterns/presets.h"

#include "ui/foundation/fonts.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr Color frame_background = rgb(0x0b0f15);
constexpr Color frame_text = rgb(0xd6e0f0);
constexpr Color cell_background = rgb(0x040b12);
constexpr Color header_background = rgb(0x060a0f);
constexpr Color header_text = rgb(0x9fb8cf);
constexpr Color trailing_text = rgb(0x42b8eb);
constexpr Color outline = rgba(0x39baffb8);
constexpr Color field_background = rgba(0x030a13e6);
constexpr Color field_border = rgba(0x133e5bb3);
constexpr Color field_border_focused = rgb(0x33a8f0);
constexpr Shadow field_glow{.color = rgba(0x33a8f04d), .blur = 14};

} // namespace

Element pattern_frame_style()
{
    return div().full().col().clip().bg(frame_background).color(frame_text);
}

Element pattern_cell_style()
{
    return div().h(pct(100)).col().bg(cell_background).border_color(pattern_border_color);
}

Element pattern_pane_style()
{
    auto const bar = div().size(pct(100), 48).fixed().row().items(Align::Center).gap(9).pad_x(16);
    bar.bg(header_background).border(0, 0, 1, 0, pattern_border_color);
    return bar.font(fonts::eurostile).weight(fonts::bold).font_size(14.5f).color(header_text);
}

Element pattern_row_style()
{
    // The automatic left margin takes up the free width of the bar and so pushes this box to its
    // end. The minimum width of 0 lets the box shrink, and its text is then clipped instead of
    // wrapped.
    auto const area = div().margin_left(automatic).min_w(0).row().items(Align::Center).gap(6).pad(0, 0, 0, 16);
    return area.clip().nowrap().text_align(Align::End).color(trailing_text);
}

Element pattern_fill_style()
{
    return div().cover().border(1, outline);
}

Element pattern_search_field_style(bool focused)
{
    auto const field = div().size(pct(100), 27).fixed().row().items(Align::Center).gap(7).pad_x(8);
    // The border is 1 wide with and without focus, so that gaining focus changes only its colour
    // and the glow, and the content does not move.
    field.bg(field_background).border(1, field_border);
    if (focused)
        field.border_color(field_border_focused).shadow(field_glow);
    return field;
}

} // namespace ui
