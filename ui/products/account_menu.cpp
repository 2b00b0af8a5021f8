/*
 * Builds the account menu as a card of fixed size whose parts sit at absolute positions. `render`
 * picks one row of `styles` by product and calls the functions in it for the card, the avatar and
 * both buttons, so all games share one geometry and differ in looks alone. Those functions return
 * elements without a place in the card; `render` and its two helpers place them, size the buttons
 * and attach the listeners.
 */
#include "ui/products/account_menu.h"

#include "ui/products/buttons.h"
#include "ui/products/fonts.h"
#include "ui/products/popup.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/palette.h"
#include "ui/products/wc3/chrome.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float avatar_size = 52;

namespace console {
constexpr Color red = rgb(0xc93a2c), lit = rgb(0xff8a78), bright = rgb(0xffd0c8), dim = rgb(0x8a5a50);
constexpr Color ground = rgba(0x080302fc), wash = rgba(0x1b0a0873), avatar_ground = rgb(0x040302);
constexpr Color item = rgb(0x060302), emphasized_item = rgba(0x3d120ecc), hovered_item = rgba(0x4e120ee6);
constexpr Color hovered_label = rgb(0xffffff), shade = rgba(0x000000a6);
} // namespace console

namespace stone {
constexpr Color ground = rgba(0x0f0a06fc), edge = rgb(0x8a6d3b), rule = rgb(0x5e4a26), bright = rgb(0xffe9a8);
} // namespace stone

Element glass_card()
{
    return div().child(popup_panel());
}

Element console_card()
{
    using namespace console;
    // `render` appends the menu's contents after the wash, so the wash has to stay the first child
    // to lie beneath them. It fades into the ground's own colour at zero alpha, which leaves the
    // plain ground visible from 55% of the way on.
    return div()
        .clip()
        .bg(ground)
        .border(1, red.with_alpha(0.85f))
        .radius(2)
        .shadows({{.color = shade, .dy = 8, .blur = 24}, {.color = red.with_alpha(0.16f), .blur = 12}})
        .child(div().cover().bg(Gradient{.from = wash, .to = ground.with_alpha(0), .to_at = 0.55f}));
}

Element stone_card()
{
    return div().bg(stone::ground).border(1, stone::edge);
}

Element metal_avatar(PortraitImage const& avatar)
{
    return framed_portrait(avatar, avatar_size, avatar_size - 6);
}

Element stone_avatar(PortraitImage const& avatar)
{
    return wc3::framed_portrait(avatar.image, avatar_size);
}

Element console_avatar(PortraitImage const& avatar)
{
    using namespace console;
    // The border takes 1 from each side of the 52, and the 50 left are 4 + 42 + 4, which centres
    // the portrait.
    return div()
        .size(avatar_size, avatar_size)
        .border(1, red.with_alpha(0.5f))
        .bg(avatar_ground)
        .child(small_portrait(avatar, 42).absolute().left(4).top(4))
        .child(div().absolute().inset(2).border(1, red.with_alpha(0.32f)));
}

Element console_item(Id id, std::string_view label, ButtonRank rank)
{
    using namespace console;
    bool const emphasized = rank == ButtonRank::Primary;
    // The rank shows at rest only: the hover look sets the same label, ground and border for both
    // ranks.
    return div()
        .id(id)
        .row()
        .center()
        .cursor(Cursor::Hand)
        .border(1, red.with_alpha(emphasized ? 0.85f : 0.5f))
        .bg(emphasized ? emphasized_item : item)
        .weight(fonts::bold)
        .font_size(12)
        .color(emphasized ? bright : dim)
        .hover([](Refinement look) { look.color(hovered_label).bg(hovered_item).border_color(lit); })
        .pressed([](Refinement look) { look.opacity(0.72f); })
        .child(label);
}

Element stone_item(Id id, std::string_view label, ButtonRank rank)
{
    // Fixes the product, so that the signature fits `MenuStyle::item`.
    return modal_action_button(id, ProductKind::Warcraft3, label, {.rank = rank});
}

struct MenuStyle {
    std::string_view card_id, settings_id, games_list_id;
    Element (*card)();
    Element (*avatar)(PortraitImage const&);
    // A function pointer carries no default arguments, so the rank must be passed even where
    // `account_menu_item` has a default for it.
    Element (*item)(Id, std::string_view label, ButtonRank);
    Color name_color, rule_color;
};

// The rows must stand in the order of `index_of`, and the values within a row in the order of the
// members of `MenuStyle`.
constexpr PerProduct<MenuStyle> styles{{
    {"account-menu", "account-settings", "account-games-list", glass_card, metal_avatar, account_menu_item,
     sc2::palette::text_bright, sc2::palette::panel_edge},
    {"scr-account-menu", "scr-account-settings", "scr-account-games-list", console_card, console_avatar, console_item,
     console::bright, console::red.with_alpha(0.5f)},
    {"wc3-account-menu", "wc3-account-settings", "wc3-account-games-list", stone_card, stone_avatar, stone_item,
     stone::bright, stone::rule},
}};

Element line_beside_avatar(std::string_view words, float top, float height)
{
    // The avatar ends at 16 + 52 = 68, so text from 80 on leaves a gap of 12. With both sides
    // pinned, a long name or presence is cut with an ellipsis instead of widening the card.
    return div().absolute().left(80).right(18).top(top).h(height).line_height(height).ellipsis().child(words);
}

Element item_at(Element item, float top)
{
    // 16 + 260 + 16 makes up the card's width of 292. The first button spans 74 to 116 and the
    // second 126 to 168, within the height of 180.
    return item.absolute().left(16).top(top).size(260, 42);
}

} // namespace

Element AccountMenu::render() const
{
    auto const& style = styles[index_of(product)];
    auto const card = style.card().id(style.card_id).size(292, 180).font(fonts::eurostile).occlude();
    return card.children({
        style.avatar(avatar).absolute().left(16).top(9),
        line_beside_avatar(name, 11, 23).font(fonts::body).weight(fonts::bold).font_size(14).color(style.name_color),
        line_beside_avatar(presence, 36, 20).font_size(11.5f).color(presence_color),
        div().absolute().left(18).right(18).top(66).h(1).bg(style.rule_color),
        item_at(style.item(style.settings_id, "SETTINGS", ButtonRank::Secondary), 74).on_click(on_settings),
        item_at(style.item(style.games_list_id, "GAMES LIST", ButtonRank::Primary), 126).on_click(on_games_list),
    });
}

} // namespace ui
