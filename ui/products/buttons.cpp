/*
 * Draws the action buttons of all games from one table of colours, `families`. A button takes two
 * steps: `button_base` makes the frame, typeface and label, then `dress_button` or
 * `dress_busy_button` colours them. `modal_action_button` runs both steps with one exception for a
 * frameless button, and `account_menu_item` is a shorthand for it with a fixed game. The hover and
 * press handlers read their colours from the table long after the button was built, which works
 * because the table lives as long as the program.
 */
#include "ui/products/buttons.h"

#include "ui/foundation/fills.h"
#include "ui/products/fonts.h"

namespace ui {

using namespace toolkit;

namespace {

struct Look {
    // Takes one opacity or a pair of them, as in `{0.22f, 0.12f}`.
    Fill wash; ///< opacity of the background, whose colour is the mood's `fill`
    uint32_t border, text;
    // A blur of 0, as in this default, stands for no glow.
    Shadow glow = {};
};

struct Looks {
    Look base, hover, pressed;
};

/// The colours of a game's buttons, either normal ones or those of an alarm.
struct Mood {
    // Shared by both ranks and all three states, which vary just its opacity.
    uint32_t fill;
    Looks primary, secondary;
};

/// The colours of a disabled or busy button.
struct Outline {
    // Unlike the numbers in `Look`, which are read as opaque colours, these may be translucent:
    // `rgba(0x33a8f02e)` has an alpha of 0x2e, about 18%.
    Color border, text;
};

// The table names these members in designated initialisers, which must keep the order of
// declaration.
struct ButtonFamily {
    float font_size;
    bool bold;
    bool sinks; ///< gets an inner shadow while pressed
    Mood calm, alarm;
    Outline disabled_primary, disabled_secondary, busy;
};

// The last byte of `color` is its alpha: 0x33a8f040 is 0x33a8f0 at about a quarter of full
// strength.
constexpr Shadow glow(float blur, uint32_t color)
{
    return button_glow(blur, rgba(color));
}

constexpr Shadow sunken{.color = rgba(0x020810b3), .dy = 2, .blur = 7, .inset = true};
constexpr Fill busy_wash = 0.08f;

// clang-format off
constexpr PerProduct<ButtonFamily> families{{
    {
        .font_size = 11, .bold = true, .sinks = true,
        .calm = {
            .fill = 0x33a8f0,
            //             wash            border    text
            .primary =   {{0.18f,          0x33a8f0, 0xe6f9ff, glow(14, 0x33a8f040)},  // base
                          {0.32f,          0x6bc2f2, 0xffffff, glow(20, 0x33a8f066)},  // hover
                          {0.38f,          0x2277b8, 0xc8e4f8}},                       // pressed
            .secondary = {{0.06f,          0x33a8f0, 0x6bc2f2},
                          {0.16f,          0x33a8f0, 0xe6f9ff},
                          {0.24f,          0x33a8f0, 0xc8e4f8}},
        },
        .alarm = {
            .fill = 0xf0a030,
            .primary =   {{0.18f,          0xf0a030, 0xffe9c0, glow(14, 0xf0a0304d)},
                          {0.30f,          0xffc25e, 0xfff6e4, glow(20, 0xf0a03073)},
                          {0.36f,          0xb86e18, 0xf0d8a8}},
            .secondary = {{0.06f,          0xf0a030, 0xf0b050},
                          {0.16f,          0xf0a030, 0xffe9c0},
                          {0.24f,          0xf0a030, 0xf0d8a8}},
        },
        .disabled_primary =   {rgba(0x33a8f02e), rgb(0x33506e)},
        .disabled_secondary = {rgba(0x33a8f024), rgb(0x2c4258)},
        .busy =               {rgba(0x33a8f080), rgb(0x6bc2f2)},
    },
    {
        .font_size = 12, .bold = false, .sinks = false,
        .calm = {
            .fill = 0xc93a2c,
            .primary =   {{0.14f,          0xc93a2c, 0xff8a78},
                          {0.26f,          0xff6a58, 0xfff0ec},
                          {1.00f,          0xff6a58, 0x140505}},
            .secondary = {{0.00f,          0xc93a2c, 0xd88070},
                          {0.00f,          0xff6a58, 0xffd0c8},
                          {1.00f,          0xff6a58, 0x1a0505}},
        },
        .alarm = {
            .fill = 0xe8a838,
            .primary =   {{0.12f,          0xe8a838, 0xffcf6a},
                          {0.24f,          0xffcf6a, 0xfff4dc},
                          {1.00f,          0xffcf6a, 0x140d05}},
            .secondary = {{0.00f,          0xe8a838, 0xe8a838},
                          {0.00f,          0xffcf6a, 0xfff4dc},
                          {1.00f,          0xffcf6a, 0x140d05}},
        },
        .disabled_primary =   {rgba(0xc93a2c2e), rgb(0x6e352c)},
        .disabled_secondary = {rgba(0xc93a2c2e), rgb(0x6e352c)},
        .busy =               {rgba(0xc93a2c66), rgb(0xd88070)},
    },
    {
        .font_size = 13.5f, .bold = false, .sinks = true,
        .calm = {
            .fill = 0xe8c874,
            .primary =   {{{0.22f, 0.12f}, 0xe8c874, 0xffe9a8, glow(12, 0xe8c87433)},
                          {{0.32f, 0.18f}, 0xffe9a8, 0xfff6dc, glow(18, 0xe8c87452)},
                          {{0.14f, 0.20f}, 0x8a6d3b, 0xe8d4a0}},
            .secondary = {{0.05f,          0x5e4a26, 0xc8b088},
                          {0.12f,          0x8a6d3b, 0xffe9a8},
                          {0.16f,          0x8a6d3b, 0xe8d4a0}},
        },
        .alarm = {
            .fill = 0xc85a28,
            .primary =   {{{0.25f, 0.12f}, 0xc86a3a, 0xffd0b0, glow(12, 0xc86a3a40)},
                          {{0.36f, 0.18f}, 0xe88a4a, 0xffe4d0, glow(18, 0xc86a3a61)},
                          {{0.20f, 0.24f}, 0x8a4a26, 0xf0c4a4}},
            .secondary = {{0.06f,          0x8a4a26, 0xe8a878},
                          {0.14f,          0xc86a3a, 0xffd0b0},
                          {0.18f,          0xc86a3a, 0xf0c4a4}},
        },
        .disabled_primary =   {rgb(0x4a3a22), rgb(0x6e5f48)},
        .disabled_secondary = {rgb(0x3a2d18), rgb(0x54462e)},
        .busy =               {rgb(0x8a6d3b), rgb(0xc8b088)},
    },
}};
// clang-format on

/// Applies a look to an element or to one of its refinements.
void apply_look(auto target, Look const& look, uint32_t fill)
{
    // `target` is passed by value, yet the setters reach the caller's button: `dress_button`
    // relies on that when it calls this for the base look and goes on with its own `button`.
    target.bg(rgb_background(rgb(fill), look.wash)).border_color(rgb(look.border)).color(rgb(look.text));
    // A look without a glow leaves the shadow as it is rather than clearing it.
    if (look.glow.blur > 0)
        target.shadow(look.glow);
}

Element outlined(Element button, Outline outline)
{
    return button.border_color(outline.border).color(outline.text);
}

} // namespace

Element button_base(Id id, ProductKind product, std::string_view label)
{
    auto const& family = families[index_of(product)];
    // The border gets its width here and no colour. The dressing functions set just the colour, so
    // without this width they would have no edge to paint, and the button keeps its size when it
    // is dressed.
    auto const button = div()
                            .id(id)
                            .row()
                            .center()
                            .gap(8)
                            .border(1, {})
                            .font(display_face(product))
                            .font_size(family.font_size)
                            .nowrap();
    if (family.bold)
        button.weight(fonts::bold);
    return button.child(label);
}

Element dress_button(Element button, ProductKind product, ButtonVariant variant)
{
    auto const& family = families[index_of(product)];
    bool const primary = variant.rank == ButtonRank::Primary;
    // Leaves before the cursor and the handlers are set, so a disabled button does not react to
    // the pointer, and before `alarm` is looked at.
    if (variant.disabled)
        return outlined(button, primary ? family.disabled_primary : family.disabled_secondary);

    auto const& mood = variant.alarm ? family.alarm : family.calm;
    // Points into the constexpr table, not at a local, so the handlers below can keep a copy of
    // the pointer after this function has returned.
    auto const* looks = primary ? &mood.primary : &mood.secondary;
    apply_look(button, looks->base, mood.fill);
    // The handlers capture by value for the same reason: `family` and `mood` are local names that
    // are gone when the pointer arrives.
    return button.cursor(Cursor::Hand)
        .hover([looks, fill = mood.fill](Refinement look) { apply_look(look, looks->hover, fill); })
        .pressed([looks, fill = mood.fill, sinks = family.sinks](Refinement look) {
            // No pressed look in the table has a glow, so the inner shadow below is the one shadow
            // that this handler sets.
            apply_look(look, looks->pressed, fill);
            if (sinks)
                look.shadow(sunken);
        });
}

Element dress_busy_button(Element button, ProductKind product)
{
    auto const& family = families[index_of(product)];
    // The fill is the calm one in every case, since the function is told of no alarm: a button
    // that was orange turns to the game's normal colour while its action runs. It gets neither a
    // hand cursor nor handlers.
    return outlined(button, family.busy).bg(rgb_background(rgb(family.calm.fill), busy_wash));
}

Element modal_action_button(Id id, ProductKind product, std::string_view label, ButtonVariant variant)
{
    auto const button = button_base(id, product, label);
    // Must follow `button_base`, whose border of width 1 it replaces. The border colours set by
    // `dress_button` then have nothing to paint. At rest and on hover the wash is 0 as well, so
    // the label stands alone; pressed, the wash of 1.00 fills the button up to its edge.
    if (product == ProductKind::Remastered && variant.rank == ButtonRank::Secondary)
        button.border(0, {});
    return dress_button(button, product, variant);
}

Element account_menu_item(Id id, std::string_view label, ButtonRank rank)
{
    // `alarm` and `disabled` keep their defaults, so this button is always a calm, enabled one.
    return modal_action_button(id, ProductKind::StarCraft2, label, {.rank = rank});
}

} // namespace ui
