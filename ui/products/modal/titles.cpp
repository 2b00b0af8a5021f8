/*
 * Makes the lettered lines of a modal and its close glyph in the style of each game. Titles, alarm
 * titles and alarm captions go through `lettered`, which spaces the letters by a `Lettering` from
 * a table. The tables are indexed with `index_of(product)`, so their rows must keep the order of
 * the products.
 */
#include "ui/products/modal/titles.h"

#include "ui/products/fonts.h"
#include "ui/products/letter_spacing.h"

namespace ui::modal {

using namespace toolkit;

namespace {

struct Lettering {
    float size;
    // `gap` and `space_width` go to `letter_spaced_label` as they are, so a new font size needs
    // both chosen anew.
    float gap;
    float space_width;
    Color color;
};

constexpr PerProduct<Lettering> titles{{
    {15, 4, 4.2f, rgb(0xe6f9ff)},
    {14, 4, 3.9f, rgb(0xff8a78)},
    {16, 3, 4.5f, rgb(0xe8c874)},
}};

constexpr PerProduct<Lettering> alarm_titles{{
    {22, 10, 7, rgb(0xe6f9ff)},
    {19, 8, 5.5f, rgb(0xffcf6a)},
    {22, 3, 6, rgb(0xe8c874)},
}};

constexpr PerProduct<Lettering> alarm_captions{{
    {9, 2, 3, rgb(0xf0a030)},
    {10, 2, 3, rgb(0xc89040)},
    {10, 2, 3, rgb(0x9c8a6e)},
}};

struct CloseGlyph {
    Color resting, hovered;
};

constexpr PerProduct<CloseGlyph> close_glyphs{{
    {rgb(0x8fa4bc), rgb(0xe6f9ff)},
    {rgb(0x8a7d6e), rgb(0xff8a78)},
    {rgb(0x9c8a6e), rgb(0xffe9a8)},
}};

/// The thickness of the thickest frame among the games' modals.
constexpr float frame_width = 17;

constexpr Color rule_gold = rgb(0x8a6d3b);

Element centred_row()
{
    return div().row().justify(Justify::Center).fixed();
}

Element lettered(std::string_view text, Lettering const& lettering)
{
    return centred_row()
        .font_size(lettering.size)
        .color(lettering.color)
        .child(letter_spaced_label(text, lettering.gap, lettering.space_width));
}

} // namespace

Element title(ProductKind product, std::string_view text)
{
    return lettered(text, titles[index_of(product)]).font(display_face(product)).weight(fonts::bold);
}

Element alarm_title(ProductKind product, std::string_view text)
{
    return lettered(text, alarm_titles[index_of(product)]).font(display_face(product)).weight(fonts::bold);
}

Element alarm_caption(ProductKind product, std::string_view text)
{
    // Unlike the two titles, a caption sets neither font family nor weight.
    return lettered(text, alarm_captions[index_of(product)]);
}

Element wc3_alarm_rules()
{
    // Each half is a line of 100 pixels that fades in from transparent to gold. The angles 90 and
    // 270 mirror each other, so the gold ends meet in the middle and form one line of 200 pixels
    // that fades out at both sides.
    auto const half = [](float angle) {
        return div().size(100, 1).fixed().bg(Gradient{angle, rule_gold.with_alpha(0), rule_gold});
    };
    return centred_row().child(half(90)).child(half(270));
}

Color alarm_title_color(ProductKind product)
{
    // Lets text outside this file, such as an alarm headline, match the alarm title's colour.
    return alarm_titles[index_of(product)].color;
}

Element close_glyph(ProductKind product)
{
    // A copy, which the hover callback captures by value, so it does not depend on this call's
    // local variable.
    auto const glyph = close_glyphs[index_of(product)];
    return div()
        .absolute()
        .top(frame_width)
        .right(frame_width)
        .size(24, 24)
        .row()
        .center()
        .font_size(13)
        .color(glyph.resting)
        .cursor(Cursor::Hand)
        .hover([glyph](Refinement look) { look.color(glyph.hovered); })
        .child("✕");
}

} // namespace ui::modal
