#include "ui/products/scr/chrome.h"

#include "toolkit/canvas.h"
#include "ui/foundation/fonts.h"
#include "ui/products/bars.h"
#include "ui/products/controls.h"
#include "ui/products/scr/palette.h"

namespace ui::scr {

using namespace toolkit;

namespace {

constexpr float spacing = 22, spacing_under_header = 19;
constexpr float prompt_height = 32;
constexpr float rightwards = 90;

constexpr Color header_ground = rgba(0x040202d9);
constexpr Color button_ground = rgba(0x140604cc), lit_button_ground = palette::red.with_alpha(0.16f);
constexpr Color floor_shade = rgb(0x020101);
/// Darkens the background picture so that text stays readable.
constexpr Color veil = palette::ground.with_alpha(0.55f);

/// The height of the scan-line picture, which is repeated down the window. It is a multiple of the lines' spacing.
constexpr float scanline_band = 256;

Element scenery(Image const& background)
{
    constexpr float floor_height = 66, slope_height = 124;
    auto const band = [](float bottom, float height, float from, float to) {
        auto const strip = div().absolute().left(0).right(0).bottom(bottom).h(height);
        return strip.bg(Gradient{.from = floor_shade.with_alpha(from), .to = floor_shade.with_alpha(to)});
    };
    auto const left_shade = div().absolute().top(0).bottom(0).left(0).w(pct(55));
    left_shade.bg(Gradient{rightwards, palette::ground.with_alpha(0.72f), palette::ground.with_alpha(0)});
    return div().cover().clip().children({image(background, Fit::Cover).cover().full(), div().cover().bg(veil),
                                          left_shade, band(floor_height, slope_height, 0, 0.75f),
                                          band(0, floor_height, 0.75f, 0.95f)});
}

Element screen_glass(ModalTextureCache& textures)
{
    auto const paint = [lines = textures.scanlines(scanline_band), vignette = textures.vignette()](Painter& painter,
                                                                                                   Rect bounds) {
        for (float top = bounds.y; top < bounds.bottom(); top += scanline_band)
            painter.image({bounds.x, top, bounds.w, scanline_band}, lines);
        painter.image(bounds, vignette);
    };
    return canvas(paint).cover();
}

Element header(ConsoleWindow const& window)
{
    auto const bar = div().id("scr-header").h(top_bar_height).fixed().row().items(Align::Center).gap(12);
    bar.area(Area::Drag).bg(header_ground).border(0, 0, 1, 0, palette::red.with_alpha(0.35f));
    return bar.child(div().flex1())
        .child(text("U.S. East").fixed().font_size(10).color(palette::accent_soft))
        .child(window.account_button)
        .child(window.window_controls);
}

Element body(ConsoleWindow const& window)
{
    auto const chat = div().flex1().min_w(0).clip().child(window.transcript);
    auto const column = div().col().flex1().min_h(0).gap(spacing).pad(spacing_under_header, spacing, spacing, spacing);
    return column.child(div().row().flex1().min_h(0).gap(spacing).child(chat).child(window.roster))
        .child(div().row().fixed().gap(8).child(window.composer).child(window.social_toggle));
}

Element button(Id id, bool active)
{
    return div()
        .id(id)
        .fixed()
        .row()
        .items(Align::Center)
        .cursor(Cursor::Hand)
        .border(1, active ? palette::hot : palette::red.with_alpha(0.6f))
        .bg(active ? lit_button_ground : button_ground)
        .hover([](Refinement look) { look.bg(lit_button_ground).border_color(palette::accent); })
        .pressed([](Refinement look) { look.opacity(0.78f); });
}

void draw_scr_social_icon(Painter& painter, Rect bounds)
{
    constexpr float width = 1.5f;
    auto const at = [bounds](float x, float y) { return Point{bounds.x + x, bounds.y + y}; };
    painter.stroke({at(4.5, 1.5), at(9.5, 1.5), at(9.5, 5.5), at(4.5, 5.5)}, width, palette::accent, Ends::Closed);
    painter.stroke({at(1.5, 12.5), at(1.5, 10), at(4, 7.5), at(10, 7.5), at(12.5, 10), at(12.5, 12.5)}, width,
                   palette::accent);
}

} // namespace

Element ConsoleWindow::render(ModalTextureCache& textures) const
{
    auto const window = div().id("scr-window").cover().col().clip().bg(palette::ground).color(palette::text);
    return window.children({scenery(background), header(*this), body(*this), screen_glass(textures)});
}

Element account_button(Image avatar, std::string_view label, bool active)
{
    auto const frame = div().size(24, 24).fixed().border(1, palette::red).bg(palette::ground);
    return button("scr-account", active)
        .h(30)
        .pad(0, 3, 0, 10)
        .gap(8)
        .child(text(label).max_w(240).ellipsis().font(fonts::body).font_size(11).color(palette::accent))
        .child(frame.child(image(std::move(avatar), Fit::Cover).size(22, 22)));
}

Element composer_box(Element input, bool focused)
{
    auto const box = div().id("scr-composer").flex1().min_w(0).h(prompt_height).row().items(Align::Center).gap(6);
    box.pad_x(2).font(fonts::body).font_size(13.5f).color(palette::text_bright).cursor(Cursor::Text);
    return input_frame(box, ProductKind::Remastered, focused)
        .child(scr_prompt_glyph({.focused = focused}))
        .child(div().flex1().min_w(0).h(pct(100)).child(input));
}

Element social_toggle(size_t friends_online, bool open)
{
    auto const count = text(std::to_string(friends_online)).font(fonts::eurostile).font_size(10.5f);
    return button("scr-social-toggle", open)
        .size(56, prompt_height)
        .justify(Justify::Center)
        .gap(6)
        .radius(2)
        .child(canvas(draw_scr_social_icon).size(14, 14).fixed())
        .child(count.color(palette::accent_soft));
}

} // namespace ui::scr
