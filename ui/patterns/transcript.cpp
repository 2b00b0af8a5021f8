/*
 * Builds the box that shows a conversation, and the lines that stand in it. `render` first limits
 * the rows if a selection is being dragged, then makes the column with its selection area, and
 * adds a scrollbar if the caller gave a scroll handle. The functions in `transcript` put single
 * lines together from ready pieces, and estimate a line's height without laying out its text.
 */
#include "ui/patterns/transcript.h"

#include "ui/foundation/fonts.h"

#include <fmt/core.h>

#include <cmath>

namespace ui {

using namespace toolkit;

namespace {

constexpr float viewport_padding = 18;
constexpr float text_size = 13, cell_text_size = 12;
constexpr float row_line_height = 19;

constexpr float average_letter_width = 6.1f;
constexpr float usual_lead_width = transcript::timestamp_width + 22;

constexpr float rightwards = 90, leftwards = 270;

Element fading_rule(Color color, float towards_centre)
{
    // The colour is transparent at the outer end and full next to the text, so the rules on the
    // two sides need opposite directions.
    return div().flex1().h(1).bg(Gradient{towards_centre, color.with_alpha(0), color});
}

} // namespace

Element TranscriptViewport::render() const
{
    auto shown = rows;
    auto const last_row = [&shown] { return shown.count > 0 ? shown.key(shown.count - 1) : 0; };
    // Holds back rows that came after the press, so that the text stands still under the pointer.
    // This needs keys that ascend: after a press with last key 12, a new row 13 is left out until
    // the drag ends. With no rows left the key reads as 0, so `key` is not asked for a missing
    // row.
    while (selection->dragging && last_row() > selection->last_row)
        --shown.count;

    // Without a handle each call makes a new one, so no scroll position is carried from one call
    // to the next.
    auto const column = toolkit::rows(scroll ? scroll : new_scroll(), shown).id(id).cover();
    column.pad(viewport_padding).gap(transcript::row_gap).font(font).font_size(text_size);
    // The handler runs after this function has returned, so it keeps its own share of the
    // selection and a copy of the key.
    selection_area(column, selection).on_press([selection = selection, last = last_row()] {
        selection->last_row = last;
    });

    if (!scroll)
        return div().id("viewport-static").cover().clip().child(column);
    return attach_scrollbar(column, scroll, scrollbar_style, "scrollbar").id(id).clip();
}

Element transcript::text_cell(std::string_view content, Family family, Color color)
{
    return text(content).fixed().nowrap().font(family).font_size(cell_text_size).color(color);
}

Element transcript::timestamp_cell(std::string_view content, Family family, Color color)
{
    return text_cell(content, family, color).w(timestamp_width);
}

Element transcript::row(RowPieces const& pieces)
{
    auto const line = div().row().items(Align::Start).font(fonts::body).font_size(text_size);
    line.line_height(row_line_height).child(pieces.timestamp).children(pieces.labels);
    if (pieces.portrait)
        line.child(pieces.portrait.fixed().margin(2, 6, 0, 0));
    return line.child(pieces.text.flex1().min_w(0).color(pieces.text_color));
}

std::string transcript::Divider::sentence() const
{
    return fmt::format("{} {} {}", words, channel, head_count);
}

Element transcript::divider_row(DividerLook const& look, Divider const& divider)
{
    // Only the channel may shrink, and then ends in an ellipsis; the words and the head count keep
    // their width.
    auto const news = div().row().items(Align::Center).gap(look.word_gap).min_w(0);
    news.child(text(divider.words).fixed().color(look.words))
        .child(text(divider.channel).min_w(0).ellipsis().weight(fonts::bold).color(look.channel));

    auto const middle = div().row().items(Align::Center).gap(7).min_w(0).nowrap().font(look.font).font_size(13);
    if (!divider.time.empty())
        middle.child(text_cell(divider.time, look.font, look.aside));
    middle.child(news).child(text(divider.head_count).fixed().color(look.aside));

    auto const row = div().row().items(Align::Center).gap(10);
    return row.children({fading_rule(look.rule, rightwards), middle, fading_rule(look.rule, leftwards)});
}

float transcript::guess_row_height(size_t size, float width)
{
    // The room is at least one letter wide, which keeps the divisor above zero in a narrow box. At
    // a width of 364 the room is 274, so 100 bytes need 610 / 274, rounded up to 3 lines or 57. An
    // empty text still takes one line.
    float const room = std::max(width - usual_lead_width, average_letter_width);
    return row_line_height * std::max(std::ceil(static_cast<float>(size) * average_letter_width / room), 1.0f);
}

} // namespace ui
