/*
 * Assembles the pieces that dialogs put inside a modal: the panel with its title row and body,
 * texts, a progress bar, scrolling areas and buttons. Colours and fonts come mostly from
 * `ReleaseNotesStyle::of(product)`, while the tables here are indexed with `index_of(product)`.
 * The functions return elements and keep nothing themselves; the scroll offset lives in element
 * state under the caller's id.
 */
#include "ui/products/modal/contents.h"

#include "ui/foundation/fonts.h"
#include "ui/foundation/scrollbar.h"
#include "ui/products/release_notes/style.h"

namespace ui::modal {

using namespace toolkit;

namespace {

constexpr float title_top = 32;
constexpr float scrollbar_room = 12;

constexpr PerProduct<Color> progress_fills{rgb(0x33a8f0), rgb(0xc93a2c), rgb(0xe8c874)};

constexpr PerProduct<std::string_view> lost_connection_captions{
    "UPLINK LOST", "/// SIGNAL TERMINATED BY REMOTE HOST ///", "THE REALM HAS FALLEN SILENT"};

} // namespace

Element titled_panel(Style const& style, ModalTextureCache& textures, Element title_row, Element body)
{
    // `panel` already holds the frame as its first child, so the title row and the body are drawn
    // above it. Both are absolute and take no part in the panel's column: the title starts at 32
    // and the body at 76.
    return panel(style, textures)
        .child(title_row.absolute().top(title_top).left(18).right(18))
        .child(body.absolute().top(76).left(body_margin).right(body_margin).bottom(30));
}

Element close_button(Id id, ProductKind product, Listener close)
{
    // `close_glyph` sets its own distance from the corner, so `top` and `right` must come after it
    // to line the button up with the title row.
    return close_glyph(product).id(id).top(title_top).right(26).on_click(close);
}

Element body(ProductKind product)
{
    return div()
        .col()
        .gap(10)
        .items(Align::Center)
        .font(fonts::body)
        .font_size(13)
        .line_height(18)
        .color(ReleaseNotesStyle::of(product).text_color);
}

Element headline(ProductKind product, std::string_view words, Dressing dressing)
{
    auto const& style = ReleaseNotesStyle::of(product);
    return text(words)
        .fixed()
        .font(style.heading_family)
        .weight(fonts::bold)
        .color(dressing == Dressing::Alarm ? alarm_title_color(product) : style.heading_color);
}

Element side_note(ProductKind product, std::string_view words)
{
    return text(words).fixed().font_size(11.5f).color(ReleaseNotesStyle::of(product).muted_color);
}

Element lost_connection_caption(ProductKind product)
{
    return div()
        .fixed()
        .col()
        .gap(8)
        .child(product == ProductKind::Warcraft3 ? wc3_alarm_rules() : Element{})
        .child(alarm_caption(product, lost_connection_captions[index_of(product)]));
}

Element box(ProductKind product)
{
    auto const& style = ReleaseNotesStyle::of(product);
    return div().bg(style.code_background).border(1, style.code_border);
}

Element progress_bar(ProductKind product, float fraction)
{
    // The fraction runs from 0 to 1 and becomes a percentage of the track: 0.25 fills 25 % of its
    // width.
    auto const fill = div().size(pct(100 * fraction), pct(100)).bg(progress_fills[index_of(product)]);
    return div().size(pct(100), 3).fixed().bg(ReleaseNotesStyle::of(product).table_rule).child(fill);
}

Element scrolling(Id id, ProductKind product, Element content)
{
    // The list and its scrollbar share this one offset, so moving either moves the other.
    // `min_h(0)` lets the list become shorter than its content; without it there would be nothing
    // to scroll.
    auto const offset = element_state<ScrollState>(id);
    auto const list = div().id(id).w(pct(100)).flex1().min_h(0).scroll(offset).child(content);
    return attach_scrollbar(list, offset, ScrollbarStyle::for_product(product));
}

Element scrolling_message(Id id, ProductKind product, std::string_view message)
{
    // The sheet is at least as high as the visible area, so a short message has room to be centred
    // in. A long one makes the sheet higher, and the list scrolls. The padding is the same on both
    // sides, which keeps the text centred and clear of the scrollbar.
    auto const sheet = div().min_h(pct(100)).col().justify(Justify::Center).pad_x(scrollbar_room);
    return scrolling(id, product, sheet.child(text(message).fixed().text_align(Align::Center)));
}

Element button(Id id, ProductKind product, std::string_view label, ButtonVariant variant, Listener act)
{
    auto const sized = modal_action_button(id, product, label, variant).size(148, 42).fixed();
    // An empty listener counts like a disabled button: it is not attached.
    return variant.disabled || !act ? sized : sized.on_click(act);
}

Element button_row(Items<Element> buttons)
{
    return div().fixed().row().justify(Justify::Center).gap(12).children(buttons);
}

} // namespace ui::modal
