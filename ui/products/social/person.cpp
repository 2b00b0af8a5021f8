#include "ui/products/social/person.h"

#include "ui/foundation/fonts.h"
#include "ui/products/portrait.h"
#include "ui/products/social/palette.h"

namespace ui::social {

using namespace toolkit;

namespace {

struct PlainFrame {
    float size, portrait_size;
    Color edge, ground;
    std::string_view default_portrait;
};

constexpr PlainFrame remastered_frame{28, 24, rgb(0xff6a58), rgb(0x060302),
                                      "images/products/scr/avatars/avatar_default_scrlogo.png"};
constexpr PlainFrame warcraft3_frame{30, 28, rgb(0x8a6d3b), rgb(0x0a0704), "images/products/wc3/portraits/p003.png"};

constexpr float dot_size = 9;

} // namespace

Element row_portrait(std::optional<PortraitImage> const& portrait, ProductKind product)
{
    if (product == ProductKind::StarCraft2)
        return framed_portrait(portrait, 28, 24);

    auto const& frame = product == ProductKind::Remastered ? remastered_frame : warcraft3_frame;
    bool const is_whole_picture = portrait && portrait->columns == 1;
    auto const picture = image(is_whole_picture ? portrait->image : asset(frame.default_portrait));
    return div()
        .size(frame.size, frame.size)
        .fixed()
        .row()
        .center()
        .border(1, frame.edge)
        .bg(frame.ground)
        .child(picture.size(frame.portrait_size, frame.portrait_size));
}

Element presence_dot(PresenceStatus presence, ProductKind product)
{
    Color const color = palette_of(product).presences[static_cast<size_t>(presence)];
    auto const dot = div().size(dot_size, dot_size).fixed().radius(dot_size / 2).bg(color);
    return is_dimmed(presence) ? dot : dot.shadow({.color = color.with_alpha(0.8f), .blur = 5});
}

Element name_cell(std::string_view name, Color color)
{
    return div().flex1().min_w(0).clip().nowrap().font(fonts::body).font_size(12.5f).color(color).child(name);
}

} // namespace ui::social
