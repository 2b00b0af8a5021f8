/*
 * Builds the frame of the Warcraft III window and the small framed pieces that go with it.
 * `HallWindow::render` takes elements that the caller has already made and lays them out over the
 * scenery: the title bar, then the transcript and the roster side by side, then the composer row.
 * The account plaque and the composer box are built on their own and don't depend on the window.
 * Nothing here keeps state between renders.
 */
#include "ui/products/wc3/chrome.h"

#include "ui/foundation/fonts.h"
#include "ui/products/controls.h"

namespace ui::wc3 {

using namespace toolkit;

namespace {

constexpr float spacing = 18;
constexpr Color torchlight = rgb(0xd87828);
/// Darkens the background picture so that text stays readable.
constexpr Color veil = palette::ground.with_alpha(0.78f);
constexpr Gradient glow{
    .angle = 315, .from = torchlight.with_alpha(0.1f), .to = torchlight.with_alpha(0), .to_at = 0.7f};

Element scenery(Image const& background)
{
    // The order matters: the veil darkens the picture below it, and the glow comes last so that
    // the veil does not dull it.
    return div().cover().clip().children(
        {image(background, Fit::Cover).cover().full(), div().cover().bg(veil), div().cover().bg(glow)});
}

Element body(HallWindow const& window)
{
    // With `min_w(0)` the transcript may become narrower than its content; otherwise a long line
    // could push the roster out of the window.
    auto const chat = div().flex1().min_w(0).clip().child(window.transcript);
    auto const column = div().col().flex1().min_h(0).gap(spacing).pad(spacing + 1, spacing, spacing, spacing);
    return column.child(scenery(window.background))
        .child(div().row().flex1().min_h(0).gap(spacing).child(chat).child(window.roster))
        .child(div().row().fixed().gap(8).children({window.composer, window.clan_toggle, window.social_toggle}));
}

Gradient plaque_ground(bool lit)
{
    return {.angle = 90, .from = palette::gold.with_alpha(0), .to = palette::gold.with_alpha(lit ? 0.13f : 0.06f)};
}

Element region_line(AccountPlaque const& plaque)
{
    auto const dot = div().size(6, 6).fixed().radius(3).bg(plaque.connected ? palette::green : palette::edge);
    if (plaque.connected)
        dot.shadow({.color = palette::green.with_alpha(0.8f), .blur = 5});
    auto const line = div().row().items(Align::Center).gap(5).font_size(10).line_height(13).color(palette::text_aside);
    return line.child(dot).child(plaque.region);
}

} // namespace

Element HallWindow::render() const
{
    auto const window = div().id("wc3-window").cover().col().clip().bg(palette::ground);
    return window.font(fonts::friz_quadrata).color(palette::text).child(title_bar).child(body(*this));
}

Element framed_portrait(Image portrait, float size)
{
    // Leaves three pixels on each side for the two lines and the ground between them: with a
    // `size` of 32, the picture is 32 - 2 * 3 = 26 wide.
    constexpr float inset = 3;
    auto const frame = div().size(size, size).fixed().row().center().border(1, palette::edge_lit).bg(palette::ground);
    return frame.child(div().absolute().inset(1).border(1, palette::edge))
        .child(image(std::move(portrait), Fit::Cover).size(size - 2 * inset, size - 2 * inset).fixed());
}

Element AccountPlaque::render() const
{
    constexpr float portrait_size = 32, left_padding = 12, padding = 4, gap = 10;
    // What the plaque has left for the name: 184 - 12 - 10 - 32 - 4 = 126. The layout below uses
    // the same constants, so a change to one of them keeps the longest name within `widest`.
    constexpr float widest_name = widest - left_padding - gap - portrait_size - padding;
    auto const words = div().col().items(Align::End).gap(1).nowrap();
    words.child(text(name).max_w(widest_name).ellipsis().text_align(Align::End).font_size(12.5f).line_height(16))
        .child(region_line(*this));

    auto const plaque = div().id("wc3-account-plaque").row().items(Align::Center).gap(gap).cursor(Cursor::Hand);
    return plaque.pad(padding, padding, padding, left_padding)
        .bg(plaque_ground(active))
        .hover([](Refinement look) { look.bg(plaque_ground(true)); })
        .child(words)
        .child(framed_portrait(portrait, portrait_size));
}

Element composer_box(Element input, bool focused)
{
    auto const box = div().id("wc3-composer").flex1().min_w(0).h(34).pad_x(12);
    box.font(fonts::body).font_size(13.5f).cursor(Cursor::Text);
    return input_frame(box, ProductKind::Warcraft3, focused).child(div().full().child(input));
}

} // namespace ui::wc3
