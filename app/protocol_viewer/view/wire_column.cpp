/*
 * Stacks the middle column from top to bottom: a header with the record's size, the scrolling bits
 * at a set height, a splitter, and the bytes, which take the height that is left. The scroll
 * positions, pane sizes and selection all live in the viewer, so these functions keep no state of
 * their own. Call `render_wire_column` only while a record is open, since it dereferences the
 * tree's record straight away.
 */
#include "app/protocol_viewer/view/wire_column.h"

#include "app/protocol_viewer/model/protocol_viewer.h"
#include "app/protocol_viewer/view/palette.h"
#include "app/protocol_viewer/view/splitter.h"
#include "app/protocol_viewer/view/wire_lists.h"
#include "ui/foundation/fonts.h"
#include "ui/foundation/scrollbar.h"
#include "ui/patterns/presets.h"
#include "ui/products/bars.h"
#include "ui/products/inspector_tooltip.h"

#include <fmt/core.h>

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

constexpr Color bits_ground = rgb(0x030a10), bytes_ground = rgb(0x050d14), range_color = rgb(0x48bff0);

Element bitstream_header(inspect::InspectedRecord const& record)
{
    auto const sizes = fmt::format("{} bytes · {} logical bits", record.payload.size(), record.bit_length);
    auto const bar = ui::pattern_pane_style().id("protocol-bitstream-help");
    bar.child(ui::pane_caption("Bitstream")).child(ui::pattern_row_style().child(text(sizes).ellipsis()));
    return ui::attach_inspector_tooltip(bar, "Bitstream",
                                        "Select a decoded property or click any bit to inspect its exact wire range.");
}

Element bitstream(ProtocolViewer& viewer, float height)
{
    auto const list = bit_list(viewer).id("protocol-bit-scroll").h(height).fixed();
    return ui::attach_scrollbar(list, viewer.bit_scroll).id("protocol-bit-viewport");
}

Element payload_header(inspect::InspectedField const* field)
{
    auto const bar = div().id("protocol-selected-range").h(34).fixed().row().items(Align::Center).gap(12).pad_x(13);
    bar.border(0, 0, 1, 0, palette::rule).font(ui::fonts::eurostile).weight(500).font_size(12.5f);
    bar.color(palette::quiet_text);
    auto const detail = [](std::string_view words) { return text(words).ellipsis().font(ui::fonts::code); };
    // A field whose range was not traced exactly gets the same hint as no selection, so that its
    // bounds are not shown as if they were exact.
    if (!field || !field->exact_range)
        return bar.child(ui::pane_caption("Payload bytes")).child(detail("Select a field with a traced range"));
    // The end is exclusive, so the length is the plain difference: a field on bits 7 to 10 reads
    // `bits [7, 11) · 4 bits`.
    auto const range =
        fmt::format("bits [{}, {}) · {} bits", field->start_bit, field->end_bit, field->end_bit - field->start_bit);
    return bar.child(ui::pane_caption("Selected range")).child(detail(range).color(range_color));
}

Element payload_section(ProtocolViewer const& viewer)
{
    // Without a minimum height of zero the list could not become shorter than its content, and
    // would push the section taller instead of scrolling.
    auto const list = byte_list(viewer).id("protocol-byte-scroll").flex1().min_h(0);
    return div()
        .col()
        .flex1()
        .min_h(least_payload_height)
        .border(1, 0, 0, 0, palette::pane_edge)
        .bg(bytes_ground)
        .child(payload_header(viewer.tree.selected()))
        .child(ui::attach_scrollbar(list, viewer.byte_scroll));
}

} // namespace

Element render_wire_column(ProtocolViewer& viewer)
{
    auto const& record = *viewer.tree.record();
    // The layout is told how high all rows of bits would be and answers with the height to use.
    // The list and the splitter must get this same value.
    float const height = viewer.panes.bitstream_height(viewer.bit_grid().height(record.payload.size()));
    return ui::pattern_cell_style()
        .w(viewer.panes.middle_width())
        .fixed()
        .bg(bits_ground)
        .child(bitstream_header(record))
        .child(bitstream(viewer, height))
        .child(splitter(viewer.panes, SplitterKind::Bitstream, height))
        .child(payload_section(viewer));
}

} // namespace app::protocol_viewer
