/*
 * Builds the portrait, the presence dot and the name from which rows are put together, each as a
 * new element that depends only on its arguments and the product's colours.
 */
#include "ui/products/social/person.h"

#include "ui/foundation/fonts.h"
#include "ui/products/portrait.h"
#include "ui/products/social/palette.h"

namespace ui::social {

using namespace toolkit;

namespace {

constexpr PlainFrame remastered_frame{28, 24, rgb(0xff6a58), rgb(0x060302)};
constexpr PlainFrame warcraft3_frame{30, 28, rgb(0x8a6d3b), rgb(0x0a0704)};
constexpr auto remastered_default = "images/products/scr/avatars/avatar_default_scrlogo.png";
constexpr auto warcraft3_default = "images/products/wc3/portraits/p003.png";

constexpr float dot_size = 9;

} // namespace

Element row_portrait(std::optional<PortraitImage> const& portrait, ProductKind product)
{
    if (product == ProductKind::StarCraft2)
        return framed_portrait(portrait, 28, 24);

    bool const remastered = product == ProductKind::Remastered;
    // An image with several columns is not one whole picture, so outside StarCraft II it gets the
    // same default as a missing portrait.
    bool const is_whole_picture = portrait && portrait->columns == 1;
    auto const picture =
        is_whole_picture ? portrait->image : asset(remastered ? remastered_default : warcraft3_default);
    return (remastered ? remastered_frame : warcraft3_frame).around(image(picture));
}

Element presence_dot(PresenceStatus presence, ProductKind product)
{
    Color const color = palette_of(product).presences[static_cast<size_t>(presence)];
    auto const dot = div().size(dot_size, dot_size).fixed().radius(dot_size / 2).bg(color);
    return is_dimmed(presence) ? dot : dot.shadow({.color = color.with_alpha(0.8f), .blur = 5});
}

Element name_cell(std::string_view name, Color color)
{
    // The zero minimum lets the cell become narrower than its text. Without it, a long name would
    // push the time or the dot after it out of the row.
    return div().flex1().min_w(0).clip().nowrap().font(fonts::body).font_size(12.5f).color(color).child(name);
}

} // namespace ui::social
