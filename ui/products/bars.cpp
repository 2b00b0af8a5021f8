/*
 * Supplies the small pieces that title bars are put together from; both bars start from `bar`,
 * which gives them the same height.
 */
#include "ui/products/bars.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr Color top_bar_ground = rgb(0x08101a);
constexpr Gradient hall_bar_ground{.from = rgb(0x171006), .to = rgb(0x0d0905)};
constexpr Color hall_bar_edge = rgb(0x8a6d3b);
constexpr Color gold = rgb(0xe8c874);

Element bar()
{
    return div().h(top_bar_height).fixed().clip();
}

} // namespace

Element top_bar(Image background)
{
    // The setters change the element itself, so the result of `child` below can be dropped and
    // `element` returned with the image in it.
    auto const element = bar().bg(top_bar_ground);
    if (background)
        element.child(image(std::move(background)).cover().full());
    return element;
}

Element wc3_title_bar_base()
{
    return bar().bg(hall_bar_ground).border(0, 0, 1, 0, hall_bar_edge);
}

Element pane_caption(std::string_view caption)
{
    return div().fixed().child(caption);
}

Element indicator_dot()
{
    return div().size(5, 5).fixed().bg(gold).shadow({.color = gold.with_alpha(0.9f), .blur = 6});
}

} // namespace ui
