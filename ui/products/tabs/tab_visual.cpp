/*
 * Draws a tab as two layers that fill it: the art of its style, then the title. It takes no input
 * and keeps no state; opacities, colour and title offset come from the caller. `title_overflow`
 * tells the caller how far a title can scroll and also decides how `title_layer` places it, so
 * both work from the same measurement.
 */
#include "ui/products/tabs/tab_visual.h"

#include "ui/foundation/fonts.h"
#include "ui/products/bars.h"
#include "ui/products/chrome_images.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float title_size = 12.5f;
/// A title leaves room for the close button on the right, and as much on the left unless it is long.
constexpr float close_button_room = 38, long_title_indent = 14;

constexpr Color gold = rgb(0xe8c874);
constexpr Color gold_edge = rgb(0x8a6d3b);
constexpr Color gold_divider = rgba(0x5e4a2699);
constexpr Gradient gold_panel{.from = rgb(0x241808), .to = rgb(0x171006)};

// Pointers to members let the table be constant, while the images themselves are looked up in
// `chrome_images()` at each drawing.
struct SelectionImages {
    Image ChromeImages::*panel, ChromeImages::*line, ChromeImages::*glow;
};

/// Indexed by `TabKind`.
constexpr SelectionImages selection_images[] = {
    {&ChromeImages::top_nav_selected, &ChromeImages::top_nav_selected_line, &ChromeImages::top_nav_selected_line_glow},
    {&ChromeImages::top_nav_selected_pink, &ChromeImages::top_nav_selected_line_pink,
     &ChromeImages::top_nav_selected_line_glow_pink},
    {&ChromeImages::top_nav_selected_orange, &ChromeImages::top_nav_selected_line_orange,
     &ChromeImages::top_nav_selected_line_glow_orange},
};

Element starcraft_art(TabVisual const& tab)
{
    auto const& images = chrome_images();
    auto const layer = div().cover();
    if (tab.selected) {
        auto const [panel, line, glow] = selection_images[static_cast<size_t>(tab.kind)];
        auto const underline = [](Image const& art) {
            return image(art).absolute().left(0).bottom(0).size(pct(100), 5);
        };
        // The panel keeps 5 pixels free on both sides, so a tab of 182 gets one of 172. Panel,
        // line and glow have separate opacities and can fade independently.
        layer
            .child(
                image(images.*panel).absolute().top(1).left(5).size(tab.width - 10, 35).opacity(tab.art.panel_opacity))
            .child(underline(images.*line).opacity(tab.art.line_opacity))
            .child(underline(images.*glow).opacity(tab.art.glow_opacity));
    }
    // Drawn at the left edge, whether or not the tab is selected. The first tab has no neighbour
    // there and goes without.
    if (tab.after_first)
        layer.child(image(images.top_nav_divider).absolute().top(2).left(0).size(1, 32));
    return layer;
}

Element gold_art(TabVisual const& tab)
{
    // Here the divider is on the right edge, and a selected tab has its panel instead.
    if (!tab.selected)
        return div().absolute().top(6).bottom(6).right(0).w(1).bg(gold_divider);
    auto const bar = div().absolute().left(0).right(0).bottom(0).h(3).bg(gold);
    return div()
        .cover()
        .child(div().cover().bg(gold_panel).border(0, 1, 0, 1, gold_edge).opacity(tab.art.panel_opacity))
        .child(bar.shadow({.color = gold.with_alpha(0.7f), .blur = 8}).opacity(tab.art.line_opacity));
}

Family title_font(TabVisual const& tab)
{
    return tab.style == TabStyle::Gold ? fonts::friz_quadrata : fonts::eurostile_extended;
}

// Measures with the typeface and size that `title_layer` draws with. If they differed, titles
// would be indented or scrolled wrongly.
float title_width(TabVisual const& tab)
{
    return shape_line(tab.title, {.family = title_font(tab), .size = title_size})->width();
}

Element title_layer(TabVisual const& tab)
{
    auto const title = div().row().fixed().items(Align::Center).gap(7).nowrap().child(tab.title);
    title.font(title_font(tab)).font_size(title_size).color(tab.title_color);
    if (tab.unread && tab.style == TabStyle::Gold)
        title.child(indicator_dot());

    // In a tab of 258, a title wider than 258 - 76 = 182 counts as long. Its indent drops to 14,
    // which widens its window to 206.
    bool const is_long = title_width(tab) > tab.width - 2 * close_button_room;
    float const indent = is_long ? long_title_indent : close_button_room;
    auto const window = div().absolute().top(0).bottom(0).left(indent).w(tab.width - indent - close_button_room);
    window.row().items(Align::Center).clip();
    // Only a title that exceeds even the wider window starts at its left edge, moved by the
    // caller's offset. Centring would cut off both ends and shift where the offset counts from.
    if (tab.title_overflow() > 0)
        return window.child(title.left(tab.title_offset));
    return window.justify(Justify::Center).child(title);
}

} // namespace

float TabVisual::title_overflow() const
{
    // A title of 250 in a tab of 258 overflows the window of 206 by 44. An offset of -44 then
    // shows its end. Titles that fit give 0, not a negative number.
    return std::max(title_width(*this) - (width - long_title_indent - close_button_room), 0.0f);
}

Element TabVisual::render() const
{
    return div()
        .cover()
        .child(style == TabStyle::Gold ? gold_art(*this) : starcraft_art(*this))
        .child(title_layer(*this));
}

} // namespace ui
