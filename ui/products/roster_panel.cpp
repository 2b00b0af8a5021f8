#include "ui/products/roster_panel.h"

#include "ui/foundation/fonts.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float header_height = 42;
constexpr float band_inset = 5, list_inset = 6;

struct PanelLook {
    std::string_view id;
    float width;
    bool framed; ///< if not, only the left side has a border
    Color ground, edge, focused_edge;
    Color band, rule, list_ground;
};

constexpr PerProduct<PanelLook> panel_looks{{
    {"channel-roster", 300, true, rgb(0x0b121a), rgb(0x133e5b).with_alpha(0.7f), rgb(0x33a8f0), rgb(0x091016),
     rgb(0x133e5b).with_alpha(0.65f), rgb(0x060a0f)},
    {"scr-channel-roster", 300, true, rgba(0x060302e0), rgba(0xc93a2c80), rgb(0xff6a58), {}, rgba(0xc93a2c66), {}},
    {"wc3-channel-roster", 250, false, rgb(0x0b0805), rgba(0x5e4a2680), rgb(0xe8c874), rgb(0x0a0704), rgb(0x3a2d18),
     rgb(0x0a0704)},
}};

struct HeaderLook {
    std::string_view clear_id;
    Family const* font;
    float margin, title_size, detail_size;
    Color title, accented_title, detail, clear, hovered_clear;
};

constexpr PerProduct<HeaderLook> header_looks{{
    {"roster-filter-clear", &fonts::eurostile, 14, 13, 12, rgb(0xd6e0f0), rgb(0x39aee8), rgb(0x7d8fa8), rgb(0x39aee8),
     rgb(0xffffff)},
    {"scr-roster-filter-clear", &fonts::eurostile, 14, 13, 12, rgb(0xff8a78), rgb(0xffd0c8), rgb(0xb04a3e),
     rgb(0xff8a78), rgb(0xffffff)},
    {"wc3-roster-filter-clear", &fonts::body, 13, 12.5f, 11, rgb(0xf2e8d0), rgb(0xffe9a8), rgb(0x9c8a6e), rgb(0xe8c874),
     rgb(0xffe9a8)},
}};

Element header_band(PanelLook const& look)
{
    auto const band = div().absolute().left(band_inset).right(band_inset).top(band_inset).h(header_height - band_inset);
    return band.bg(look.band).border(0, 0, 1, 0, look.rule);
}

Element clear_button(HeaderLook const& look, Listener on_clear)
{
    auto const button = div().id(look.clear_id).absolute().right(look.margin - 2).top(10).size(22, 22).row().center();
    return button.weight(fonts::bold)
        .font_size(14)
        .color(look.clear)
        .cursor(Cursor::Hand)
        .hover([lit = look.hovered_clear](Refinement hovered) { hovered.color(lit); })
        .pressed([](Refinement pressed) { pressed.opacity(0.64f); })
        .on_click([on_clear](Event const& click) {
            click.stop();
            on_clear(click);
        })
        .child("×");
}

} // namespace

Element RosterPanel::render() const
{
    auto const& look = panel_looks[index_of(product)];
    auto const panel = div().id(look.id).size(look.width, pct(100)).fixed().bg(look.ground);
    if (look.framed)
        panel.border(1, focused ? look.focused_edge : look.edge);
    else
        panel.border(0, 0, 0, 1, look.edge);
    auto const list_box = div().absolute().inset(list_inset).top(header_height + list_inset).clip();
    panel.child(header_band(look))
        .child(div().absolute().top(0).left(0).size(pct(100), header_height).child(header))
        .child(list_box.bg(look.list_ground).child(list));
    if (focused && !look.framed)
        panel.child(div().cover().border(1, look.focused_edge));
    return panel;
}

Element RosterHeader::render() const
{
    auto const& look = header_looks[index_of(product)];
    bool const filtered = !filter.empty();

    auto const name = div().absolute().left(look.margin).top(14).right(128).h(20).row().items(Align::Center).clip();
    name.weight(fonts::bold).font_size(look.title_size).color(focused || filtered ? look.accented_title : look.title);
    name.child(text(title).min_w(0).ellipsis());
    if (filtered)
        name.child(text("  /  " + std::string(filter)).fixed());

    auto const count = div().absolute().top(16).right(filtered ? 38 : look.margin).size(110, 16).row();
    count.items(Align::Center).justify(Justify::End).font_size(look.detail_size).color(look.detail).child(detail);

    auto const header = div().id(id).cover().font(*look.font).nowrap().child(name).child(count);
    if (on_clear)
        header.cursor(Cursor::Hand);
    if (filtered && on_clear)
        header.child(clear_button(look, on_clear));
    return header;
}

} // namespace ui
