/*
 * Builds the pane that shows the decoded fields of the open record: a header, a search box and the
 * list of rows. The list takes its positions from the tree's shown rows and calls render_field_row
 * with an index into all fields. Header and list both pass through entering, so a press on either
 * gives this pane the keyboard. A record must be open, because the header dereferences it; the
 * frame leaves the pane out otherwise.
 */
#include "app/protocol_viewer/view/field_pane.h"

#include "app/protocol_viewer/view/field_row.h"
#include "app/protocol_viewer/view/palette.h"
#include "app/protocol_viewer/view/side_pane.h"
#include "system/strings.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/presets.h"
#include "ui/products/bars.h"

#include <fmt/core.h>

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

Element direction_badge(inspect::Direction direction)
{
    auto const color = palette::of(direction);
    // The setters change the element itself, so the badge can be styled in separate statements
    // although it is const.
    auto const badge = div().fixed().pad_x(6).pad_y(1).border(1, color.with_alpha(0.5f));
    badge.font(ui::fonts::code).weight(600).font_size(9.5f).color(color);
    return badge.child(strings::ascii_upper(direction_word(direction)));
}

Element header(ProtocolViewer& viewer)
{
    auto const& tree = viewer.tree;
    // While a filter is on, the record's summary gives way to a count: 3 of 40 fields reads "3 /
    // 40".
    auto const summary = tree.is_filtered() ? fmt::format("{} / {}", tree.rows.indices().size(), tree.fields().size())
                                            : tree.record()->summary;
    auto const detail = ui::pattern_row_style().font(ui::fonts::code).font_size(12).color(palette::header_detail);
    auto const bar = ui::pattern_pane_style().id("protocol-field-filter-focus").cursor(Cursor::Text);
    return entering(bar, viewer, Pane::Fields)
        .child(ui::pane_caption("Decoded"))
        .child(direction_badge(tree.record()->direction))
        .child(detail.child(cut_line(summary)));
}

} // namespace

Element render_field_pane(ProtocolViewer& viewer)
{
    // The callback gets a pointer to the viewer, because it is stored in the list and not just
    // called here.
    auto const list = row_list("protocol-field-scroll", viewer.tree.rows, field_row_height,
                               [viewer = &viewer](std::size_t index) { return render_field_row(*viewer, index); });
    return side_pane(viewer, Pane::Fields,
                     {header(viewer), render_search_box(viewer, Pane::Fields),
                      entering(list.id("protocol-field-viewport"), viewer, Pane::Fields)})
        .id("protocol-field-pane")
        .w(viewer.panes.field_pane_width())
        .border(0, 0, 0, 1, palette::pane_edge);
}

} // namespace app::protocol_viewer
