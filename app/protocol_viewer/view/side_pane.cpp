/*
 * Supplies the parts from which both side panes are built: the column, the search box, the list of
 * rows and text that is cut to one line. Focus state decides the outline and the look of the
 * search box, and a press on an element wrapped by entering changes that state. row_list joins the
 * shown rows to a list that can animate, and asks for new frames while a change is running.
 */
#include "app/protocol_viewer/view/side_pane.h"

#include "app/protocol_viewer/view/palette.h"
#include "system/unicode.h"
#include "ui/foundation/fonts.h"
#include "ui/foundation/scrollbar.h"
#include "ui/patterns/changing_list.h"
#include "ui/patterns/presets.h"

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

constexpr Color idle_magnifier = rgb(0x5e8291);
constexpr Color search_text = rgb(0xd6e0f0);
// In characters, not bytes.
constexpr std::size_t longest_excerpt = 138;

Element magnifier(Color color)
{
    // A square of side 8 with radius 4 makes the ring; two small squares, set diagonally, make the
    // handle.
    auto const piece = [](float left, float top, float side) {
        return div().absolute().left(left).top(top).size(side, side);
    };
    return div().size(12, 12).fixed().children(
        {piece(0, 1, 8).radius(4).border(1, color), piece(7, 8, 2).bg(color), piece(8.5f, 9.5f, 2).bg(color)});
}

} // namespace

Element side_pane(ProtocolViewer const& viewer, Pane pane, Items<Element> parts)
{
    auto const column = ui::pattern_cell_style().fixed().children(parts);
    if (viewer.focus.hovered_pane() == pane)
        column.child(ui::pattern_fill_style());
    return column;
}

Element entering(Element element, ProtocolViewer& viewer, Pane pane)
{
    // Reacts to the press, not the click, so the focus moves before the button is released.
    return element.on_press([focus = &viewer.focus, pane](Event const& press) { focus->enter(pane, *press.window); });
}

Element render_search_box(ProtocolViewer& viewer, Pane pane)
{
    auto& input = viewer.focus.search(pane);
    auto const line = div().flex1().min_w(0).h(pct(100)).font(ui::fonts::code).font_size(12).color(search_text);
    auto const field = ui::pattern_search_field_style(input.focused())
                           .id(pane == Pane::Records ? "protocol-record-search" : "protocol-field-search")
                           .child(magnifier(input.focused() ? palette::accent : idle_magnifier))
                           .child(line.child(input.render()));
    return div().fixed().pad(9, 12, 8, 12).child(entering(field, viewer, pane));
}

Element row_list(Id id, ShownRows const& rows, float row_height, Fn<Element(std::size_t)> row)
{
    auto& window = current_window();
    // Null when no animation is running. The result serves the whole function, so the choices
    // below agree with each other.
    auto const* const change = rows.change_at(window.now());
    ui::ChangingList const list{
        .scroll = rows.scroll,
        .count = rows.indices().size(),
        .row_height = row_height,
        .id = [rows = &rows](std::size_t position) { return rows->indices()[position]; },
        .row = [rows = &rows, row](std::size_t position) { return row(rows->indices()[position]); },
        .leaving_row = [change, row](std::size_t position) { return row(change->rows.entries[position]); },
    };
    // Each frame asks for the next one. This ends by itself once change_at returns null.
    if (change)
        window.request_frame();
    // leaving_row reads `change`, so the animated rendering is chosen only when there is one.
    auto const column = change ? list.render(change->rows, change->started, window.now()) : list.render();
    return ui::attach_scrollbar(column.id(id).flex1().min_h(0), rows.scroll);
}

std::string excerpt(std::string_view words)
{
    std::string start(unicode::first_characters(words, longest_excerpt));
    // Comparing sizes in bytes is enough, since the excerpt is a beginning of the text: 200
    // letters become 138 and an ellipsis, while 138 stay unchanged.
    return start.size() < words.size() ? start + "…" : start;
}

Element cut_line(std::string_view words)
{
    return text(excerpt(words)).ellipsis();
}

} // namespace app::protocol_viewer
