/*
 * Lays out the column around a conversation's roster: a frame, a band behind the header, the
 * header and the list below it. `RosterPanel` takes header and list as finished elements and
 * places them absolutely, so neither can push the other. `RosterHeader` builds such a header, with
 * its tooltip, click and clear button each present only if the caller supplies them.
 */
#include "ui/products/sc2/roster_panel.h"

#include "ui/foundation/fonts.h"
#include "ui/products/sc2/palette.h"

namespace ui::sc2 {

using namespace toolkit;

namespace {

constexpr float header_height = 42;
constexpr float band_inset = 5, list_inset = 6;
constexpr Color band_color = rgb(0x091016);
constexpr Color list_ground = rgb(0x060a0f);
constexpr Color header_accent = rgb(0x39aee8);

Element header_band()
{
    // The band starts at 5 and is 42 - 5 = 37 high, so it ends exactly at the header's lower edge.
    auto const band = div().absolute().left(band_inset).right(band_inset).top(band_inset).h(header_height - band_inset);
    return band.bg(band_color).border(0, 0, 1, 0, palette::panel_edge.with_alpha(0.65f));
}

Element clear_button(Listener on_clear)
{
    auto const button = div().id("roster-filter-clear").absolute().right(12).top(10).size(22, 22).row().center();
    return button.weight(fonts::bold)
        .font_size(14)
        .color(header_accent)
        .cursor(Cursor::Hand)
        .hover([](Refinement look) { look.color(palette::white); })
        .pressed([](Refinement look) { look.opacity(0.64f); })
        .on_click([on_clear](Event const& click) {
            // The button lies inside the header, so without this the same click would also reach
            // `on_activate`.
            click.stop();
            on_clear(click);
        })
        .child("×");
}

} // namespace

Element RosterPanel::render() const
{
    auto const panel = div().id("channel-roster").size(width, pct(100)).fixed().on_hover(on_hover);
    panel.bg(palette::panel)
        .border(1, outlined ? palette::accent : palette::panel_edge.with_alpha(0.7f))
        .child(header_band())
        .child(div().absolute().top(0).left(0).size(pct(100), header_height).child(header))
        .child(div().absolute().inset(list_inset).top(header_height + list_inset).clip().bg(list_ground).child(list));
    // Added last, so that they lie over the header and the list.
    return panel.children(children);
}

Element RosterHeader::render() const
{
    auto const name = div().absolute().left(14).top(14).right(128).h(20).row().items(Align::Center).clip();
    name.weight(fonts::bold).font_size(13).color(accented ? header_accent : palette::text).child(title);

    // The clear button takes up 12 + 22 = 34 on the right, so the count moves to 38 and keeps a
    // distance of 4.
    auto const count = div().absolute().top(16).right(on_clear ? 38 : 14).size(110, 16).row();
    count.items(Align::Center).justify(Justify::End).font_size(12).color(palette::text_dim).child(subtitle);

    auto const header = div().id(id).cover().font(fonts::eurostile).nowrap().child(name).child(count);
    // The tooltip is rendered later, when this header may be gone, so the callback owns a copy.
    if (channel_tooltip)
        header.tooltip([tooltip = *channel_tooltip] { return tooltip.render(); });
    if (on_activate)
        header.cursor(Cursor::Hand).on_click(on_activate);
    if (on_clear)
        header.child(clear_button(on_clear));
    return header;
}

} // namespace ui::sc2
