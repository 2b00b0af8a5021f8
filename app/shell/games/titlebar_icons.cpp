#include "app/shell/games/titlebar_icons.h"

#include "toolkit/canvas.h"

#include <cmath>
#include <numbers>
#include <vector>

namespace app::games_list {

using namespace toolkit;

namespace {

constexpr float icon_size = 11;
constexpr float grid = 12; // icon shapes are drawn on a grid of 12 by 12 units
constexpr float line_width = 1.5f;

using Stroke = std::vector<Point>;

Element icon(std::vector<Stroke> figure, float turn = 0)
{
    return canvas([figure = std::move(figure), turn](Painter& painter, Rect bounds) {
               constexpr float scale = icon_size / grid;
               float const angle = turn * 2 * std::numbers::pi_v<float>;
               float const cos = std::cos(angle) * scale, sin = std::sin(angle) * scale;
               for (auto stroke : figure) {
                   for (auto& point : stroke) {
                       float const x = point.x - grid / 2, y = point.y - grid / 2;
                       point = {bounds.center().x + x * cos - y * sin, bounds.center().y + x * sin + y * cos};
                   }
                   painter.stroke(stroke, line_width * scale, painter.text_color());
               }
           })
        .size(icon_size, icon_size)
        .fixed();
}

Stroke open_circle()
{
    constexpr float radius = 4.5f, sweep = 5.436f;
    constexpr int segments = 40;
    Stroke arc;
    for (int step = 0; step <= segments; ++step) {
        float const angle = sweep * step / segments;
        arc.push_back({grid / 2 + radius * std::cos(angle), grid / 2 + radius * std::sin(angle)});
    }
    return arc;
}

/// Three equal rectangles, each placed `step` after the previous one.
Element three_marks(Size mark, Point step)
{
    return canvas([mark, step](Painter& painter, Rect bounds) {
               for (int index = 0; index < 3; ++index)
                   painter.rect(
                       {std::round(bounds.x) + step.x * index, std::round(bounds.y) + step.y * index, mark.w, mark.h},
                       painter.text_color());
           })
        .size(mark.w + 2 * step.x, mark.h + 2 * step.y)
        .fixed();
}

} // namespace

Element refresh_spinner_icon(float turn)
{
    return icon({open_circle(), {{9.2f, 0.8f}, {9.2f, 3.4f}, {6.6f, 3.4f}}}, turn);
}

Element check_mark_icon()
{
    return icon({{{2, 6.5f}, {5, 9.5f}, {10, 2.5f}}});
}

Element menu_icon()
{
    return three_marks({10, 1}, {.y = 3});
}

Element waiting_dots()
{
    return three_marks({3, 3}, {.x = 5}).margin_left(2);
}

} // namespace app::games_list
