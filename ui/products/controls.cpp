/*
 * Draws a check box, a text input frame and a prompt glyph in the look of each game.
 * `settings_checkbox_row` and `input_frame` pick a drawing function from a `PerProduct` table, so
 * the functions in one table share a signature. Nothing is kept between calls: the tick's progress
 * and the focus are passed in each time.
 */
#include "ui/products/controls.h"

#include "toolkit/canvas.h"
#include "ui/foundation/fills.h"
#include "ui/foundation/fonts.h"

#include <algorithm>

namespace ui {

using namespace toolkit;

namespace {

namespace glass {
constexpr Color blue = rgb(0x33a8f0);
constexpr Color light_blue = rgb(0x6bc2f2);
constexpr Color edge = rgb(0x133e5b);
constexpr Color ground = rgb(0x020810);
} // namespace glass

namespace console {
constexpr Color lit = rgb(0xff8a78);
constexpr Color hot = rgb(0xff6a58);
constexpr Color idle = rgb(0xb04a3e);
constexpr Color muted = rgb(0x5e2c24);
constexpr Color alert = rgb(0xffcf6a);
constexpr Color edge = rgba(0xc93a2c80);
// The negative spread pulls the shadow in by 10 on each side and the offset moves it down by 8, so
// the glow gathers below the box instead of surrounding it.
constexpr Shadow underglow{.color = rgba(0xff5a4880), .dy = 8, .blur = 12, .spread = -10};
} // namespace console

namespace stone {
constexpr Color gold = rgb(0xe8c874);
constexpr Color bright_gold = rgb(0xffe9a8);
constexpr Color edge = rgb(0x5e4a26);
constexpr Color lit_edge = rgb(0x8a6d3b);
constexpr Color ground = rgb(0x0f0a06);
constexpr Color lit_ground = rgb(0x14100a);

constexpr Shadow recess(float depth, float blur)
{
    return {.color = rgba(0x000000b3), .dy = depth, .blur = blur, .inset = true};
}
} // namespace stone

Element check_box()
{
    return div().size(15, 15);
}

Element tick(float progress, Color color)
{
    // The lambda runs when the canvas is painted, after this function has returned, so it copies
    // the progress and the colour. The clamp makes a progress of 7 paint the same finished mark as
    // 1.
    return canvas([=](Painter& painter, Rect bounds) {
               paint_check_mark(painter, bounds, std::clamp(progress, 0.0f, 1.0f), color);
           })
        .cover();
}

Element glass_check_box(bool checked, float progress)
{
    using namespace glass;
    if (checked)
        return check_box()
            .border(1, blue)
            .bg(blue.with_alpha(0.22f))
            .shadow({.color = blue.with_alpha(0.4f), .blur = 8})
            .hover([](Refinement look) { look.border_color(light_blue); })
            .child(tick(progress, light_blue));
    // The unchecked box ignores `progress`, so a tick disappears at once when the setting is
    // turned off.
    return check_box().border(1, blue.with_alpha(0.5f)).bg(blue.with_alpha(0.05f)).hover([](Refinement look) {
        look.bg(blue.with_alpha(0.14f)).border_color(light_blue);
    });
}

Element console_check_box(bool checked, float progress)
{
    // Text cannot show part of a tick, so the mark flips just above the middle: 0.5 still gives an
    // empty box and 0.51 a ticked one.
    bool const ticked = checked && progress > 0.5f;
    return div()
        .font(fonts::eurostile)
        .font_size(12)
        .nowrap()
        .color(ticked ? console::lit : console::idle)
        .hover([](Refinement look) { look.color(console::hot); })
        .child(ticked ? "[✓]" : "[  ]");
}

Element stone_check_box(bool checked, float progress)
{
    using namespace stone;
    auto const box = check_box().bg(ground).shadow(recess(1, 3));
    if (checked)
        return box.border(1, gold)
            .hover([](Refinement look) { look.border_color(bright_gold); })
            .child(tick(progress, gold));
    return box.border(1, edge).hover([](Refinement look) { look.bg(lit_ground).border_color(lit_edge); });
}

// Both branches draw a border of the same width, as in the two other frames. Focus therefore
// changes colours and glow but does not shift the text inside.
Element glass_frame(Element frame, bool focused)
{
    using namespace glass;
    if (!focused)
        return frame.border(1, edge.with_alpha(0.9f)).bg(ground.with_alpha(0.8f));
    return frame.border(1, blue)
        .bg(ground.with_alpha(0.9f))
        .shadows({
            {.color = blue.with_alpha(0.25f), .blur = 12},
            {.color = blue.with_alpha(0.05f), .blur = 18, .inset = true},
        });
}

Element console_frame(Element frame, bool focused)
{
    // The sides are given as top, right, bottom and left, so only the lower edge is drawn.
    if (!focused)
        return frame.border(0, 0, 1, 0, console::edge);
    return frame.border(0, 0, 1, 0, console::hot).shadows({console::underglow});
}

Element stone_frame(Element frame, bool focused)
{
    using namespace stone;
    if (!focused)
        return frame.border(1, edge).bg(ground).shadows({recess(2, 5)});
    // The recess stays while focused, and the golden glow is added around the outside of the box.
    return frame.border(1, gold).bg(lit_ground).shadows({recess(2, 5), {.color = gold.with_alpha(0.2f), .blur = 10}});
}

} // namespace

Element settings_checkbox_row(ProductKind product, bool checked, float progress)
{
    // The entries must stand in the order of `index_of`: StarCraft II, Remastered, Warcraft III. A
    // swapped pair would still compile, since the signatures are the same.
    constexpr PerProduct<Element (*)(bool, float)> boxes{glass_check_box, console_check_box, stone_check_box};
    return boxes[index_of(product)](checked, progress).id("live-setting-checkbox").fixed().cursor(Cursor::Hand);
}

Element input_frame(Element container, ProductKind product, bool focused)
{
    constexpr PerProduct<Element (*)(Element, bool)> frames{glass_frame, console_frame, stone_frame};
    return frames[index_of(product)](container, focused);
}

Element scr_prompt_glyph(PromptState state)
{
    // A prompt that is both muted and focused gets the muted colour. Only an alert also changes
    // the character.
    Color const color = state.alert     ? console::alert
                        : state.muted   ? console::muted
                        : state.focused ? console::lit
                                        : console::idle;
    return div().fixed().font(fonts::eurostile).color(color).child(state.alert ? "!" : ">");
}

} // namespace ui
