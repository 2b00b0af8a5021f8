#include "ui/products/social/conversation.h"

#include "ui/foundation/fonts.h"
#include "ui/products/controls.h"
#include "ui/products/social/palette.h"

#include <fmt/core.h>

namespace ui::social {

using namespace toolkit;

namespace {

constexpr float wide_gap = 10;
constexpr float narrow_gap = 3;
constexpr float room_for_close_glyph = 32;
constexpr PerProduct<float> caret_widths{1.5f, 8, 1};

Element back_button(Palette const& palette)
{
    return div()
        .id("conversation-back")
        .size(18, 28)
        .fixed()
        .row()
        .center()
        .cursor(Cursor::Hand)
        .font_size(15)
        .color(palette.friends.accent)
        .hover([lit = palette.bright_text](Refinement look) { look.color(lit); })
        .pressed([](Refinement look) { look.opacity(0.64f); })
        .child("‹");
}

Element aside(std::string_view words, Palette const& palette)
{
    return text(words).pad(wide_gap, 0, 0, 0).text_align(Align::Center).color(palette.muted_text);
}

Element bubble(std::string_view words, BubbleColors const& colors)
{
    auto const box = div().max_w(largest_picture.w).pad(7, 11, 7, 11).bg(colors.ground).border(1, colors.edge);
    return box.font_size(12.5f).line_height(18).color(colors.text).child(text(words, {}, 0));
}

Element picture_or_link(LinkedPicture const& picture, Palette const& palette)
{
    if (picture.image)
        return image(picture.image, Fit::Contain).max_w(largest_picture.w).max_h(largest_picture.h).radius(2);
    return text(picture.link).max_w(largest_picture.w).font_size(11).color(palette.muted_text);
}

} // namespace

Element conversation_header(ProductKind product, Person const& peer, Listener on_back)
{
    auto const& palette = palette_of(product);
    auto const underline = div().absolute().left(0).right(0).bottom(-6).h(1).bg(palette.friends.rule);
    return div()
        .h(32)
        .pad(0, room_for_close_glyph, 0, 0)
        .row()
        .items(Align::Center)
        .gap(10)
        .font(label_face(product))
        .child(back_button(palette).on_click(on_back))
        .child(row_portrait(peer.portrait, product))
        .child(name_cell(peer.name, palette.bright_text).font_size(13))
        .child(presence_dot(peer.presence, product))
        .child(underline);
}

Element ConversationLine::render(ProductKind product) const
{
    auto const& palette = palette_of(product);
    auto const line = div().id({"conversation-line", number}).col().gap(narrow_gap).font(fonts::body);
    line.pad(continues && time_label.empty() ? narrow_gap : wide_gap, 0, 0, 0);
    line.items(outgoing ? Align::End : Align::Start);
    if (!text.empty())
        line.child(bubble(text, outgoing ? palette.own_bubble : palette.peer_bubble));
    for (auto const& picture : pictures)
        line.child(picture_or_link(picture, palette));

    if (time_label.empty())
        return line;
    return div().child(aside(time_label, palette).font_size(9.5f)).child(line);
}

Element no_messages_row(ProductKind product, std::string_view peer)
{
    auto const words = fmt::format("No messages with {} yet.", peer);
    return aside(words, palette_of(product)).pad_y(wide_gap).font(fonts::body).font_size(12);
}

Element whisper_box(ProductKind product, TextInputView& input, bool active)
{
    auto const& palette = palette_of(product);
    input.style = {palette.placeholder_text, palette.friends.accent, caret_widths[index_of(product)]};

    auto const box = div().h(36).row().items(Align::Center).pad_x(12).radius(2).cursor(Cursor::Text);
    box.font(fonts::body).font_size(13).color(palette.text).child(input.render());
    return input_frame(box, product, active);
}

} // namespace ui::social
