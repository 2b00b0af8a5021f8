/*
 * Builds a tooltip with a title and a body, and attaches it to an element. The panel's minimum
 * height is estimated from the byte lengths of the two texts, and it can grow beyond that.
 */
#include "ui/products/inspector_tooltip.h"

#include "ui/foundation/fonts.h"
#include "ui/products/popup.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float width = 410;
constexpr Color title_color = rgb(0xd6e0f0);
constexpr Color body_color = rgb(0x85d1ff);

/// Estimates the height of a text from its length.
struct Lines {
    std::size_t bytes_per_line;
    int least, most;
    float line_height;

    float height_for(std::string_view words) const
    {
        // Rounds up: a title of 47 bytes at 46 per line counts as 2 lines. Characters outside
        // ASCII take several bytes, which makes the estimate larger.
        auto const lines = static_cast<int>((words.size() + bytes_per_line - 1) / bytes_per_line);
        // An empty text gives 0 lines and is raised to `least`.
        return static_cast<float>(std::clamp(lines, least, most)) * line_height;
    }

    // Cuts the text at the same `most` lines that limit the estimate.
    Element of(std::string_view words) const { return text(words).line_height(line_height).ellipsis(most).fixed(); }
};

constexpr Lines title_lines{46, 1, 3, 19};
constexpr Lines body_lines{58, 2, 5, 17};
constexpr float margin_above = 14, margin_beside = 18, gap = 8;

} // namespace

Element InspectorTooltip::render() const
{
    // The smallest result is 28 + 8 + 19 + 34 = 89, the largest 28 + 8 + 57 + 85 = 178.
    float const height = 2 * margin_above + gap + title_lines.height_for(title) + body_lines.height_for(body);
    auto const content = div().col().gap(gap).pad_x(margin_beside).pad_y(margin_above).font_size(12.5f);
    content.child(title_lines.of(title).font(fonts::code).weight(600).color(title_color))
        .child(body_lines.of(body).color(body_color));
    // The estimate is only the minimum height, so that it never cuts the text.
    auto const panel = tooltip_panel(width, height).h(automatic).min_h(height).font(fonts::body);
    return tooltip_open_animation(panel.child(content), "protocol-tooltip-open");
}

Element attach_inspector_tooltip(Element element, std::string title, std::string body)
{
    // The closure owns both strings, so they outlive this call for as long as the tooltip can be
    // rendered.
    return element.tooltip(
        [tooltip = InspectorTooltip{std::move(title), std::move(body)}] { return tooltip.render(); });
}

} // namespace ui
