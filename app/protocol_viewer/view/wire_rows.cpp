/*
 * Builds a single row of the open record's bits or bytes out of elements, one for each cell.
 * `bit_row` and `byte_row` first make a `Line`, which finds the row's bytes and cuts the selected
 * and hovered ranges to them; the cell functions then turn these into colours, edges and bars.
 * Nothing is kept from one call to the next, and the viewer is changed only by a click on a bit. A
 * record must be open when either is called.
 */
#include "app/protocol_viewer/view/wire_rows.h"

#include "app/protocol_viewer/model/protocol_viewer.h"
#include "app/protocol_viewer/view/palette.h"
#include "ui/foundation/fonts.h"

#include <fmt/core.h>

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

/// How a range is marked.
struct Mark {
    Color text, bit_edge, bit_fill, hex_bar, character_fill;
};

constexpr Mark selected_mark{rgb(0xd9f2ff), rgb(0x3caee0), rgb(0x145b80), rgba(0x174e6fa8), rgba(0x174e6f80)};
constexpr Mark hovered_mark{rgb(0xa9cde0), rgb(0x2b7ea8), rgb(0x0f3f58), rgba(0x174e6f4d), rgba(0x174e6f40)};
// The colours left out here and in the next mark are not read: an unmarked bit is filled by its
// region, an unmarked byte gets no bar or fill, and the pointer changes just text and edge.
constexpr Mark unmarked{.text = rgb(0x7894a9), .bit_edge = rgb(0x18394d)};
constexpr Mark under_pointer{.text = rgb(0xffffff), .bit_edge = rgb(0x56c9ff)};

/// In the order of `BitRegion`.
constexpr Color region_fills[] = {rgb(0x10293a), rgb(0x151f3a), rgb(0x0c2424), rgb(0x1b1624)};
constexpr Color offset_text = rgb(0x536d82), hex_text = rgb(0x7893a9), character_text = rgb(0x9db5c7);

/// The bytes of one row, and what is marked of them.
struct Line {
    // The initializers depend on the order in which the fields are declared: `bits` needs
    // `payload`, and the byte bounds and both ranges need `bits`.
    Line(FieldTree const& tree, ByteGrid grid, std::size_t row)
        : payload(tree.record()->payload), bits(grid.bits_of_row(row, payload.size())), first(bits.start / 8),
          end(bits.end / 8), selected(tree.selected_bits().within(bits)), hovered(tree.hovered_bits().within(bits))
    {}

    struct MarkedByte {
        // A reference is enough, as it is bound to one of the constants above, which live as long
        // as the program.
        Mark const& mark;
        Bar bar;
    };

    // The selection is tried first, so a byte with bits of both ranges is marked as selected. The
    // bar describes the marked part of the byte; no value means that neither range touches it.
    std::optional<MarkedByte> marked(std::size_t byte) const
    {
        if (auto const bar = Bar::of(selected, byte))
            return MarkedByte{selected_mark, *bar};
        if (auto const bar = Bar::of(hovered, byte))
            return MarkedByte{hovered_mark, *bar};
        return std::nullopt;
    }

    ByteView payload;
    BitRange bits;
    std::size_t first, end;
    BitRange selected, hovered;
};

Color region_fill(FieldTree const& tree, std::uint64_t bit)
{
    // A bit outside all fields falls back to the colour of payload.
    auto const field = tree.cover().field_at(bit);
    return region_fills[static_cast<std::size_t>(field ? tree.fields()[*field].region : inspect::BitRegion::Payload)];
}

/// The selected bits of a line share one outline. Padding stands in for the open sides, so that no digit shifts.
Element selected_cell(BitRange selected, std::uint64_t bit)
{
    // With bits [7, 11) selected, bit 7 has a left edge, bit 10 a right edge, and bits 8 and 9
    // neither. Edge and padding add up to 1 on both sides of each cell. The range given is already
    // cut to the row, so the outline closes at the row's ends.
    float const left = bit == selected.start ? 1 : 0, right = bit + 1 == selected.end ? 1 : 0;
    auto const cell = div().border(1, right, 1, left, selected_mark.bit_edge).pad(0, 1 - right, 0, 1 - left);
    return cell.bg(selected_mark.bit_fill).color(selected_mark.text);
}

Element bit_cell(FieldTree const& tree, Line const& line, std::uint64_t bit)
{
    // This order lets selected win over hovered where the ranges overlap, as `Line::marked` does
    // for bytes.
    if (line.selected.contains(bit))
        return selected_cell(line.selected, bit);
    if (line.hovered.contains(bit))
        return div().border(1, hovered_mark.bit_edge).bg(hovered_mark.bit_fill).color(hovered_mark.text);
    return div().border(1, unmarked.bit_edge).bg(region_fill(tree, bit)).color(unmarked.text);
}

Element render_bit_tile(ProtocolViewer& viewer, Line const& line, std::size_t byte)
{
    auto const cells = div().row().cursor(Cursor::Hand);
    // Bits are numbered through the whole record, so byte 2 holds bits 16 to 23. The lowest bit of
    // a byte comes first, on the left.
    for (std::uint64_t bit = 8 * byte; bit < 8 * (byte + 1); ++bit) {
        auto const cell = bit_cell(viewer.tree, line, bit).id({"protocol-bit", bit});
        // Pointing at a cell changes its text and border colours but not its fill, so it can still
        // be seen whether the bit is selected or hovered. The click captures the bit by value,
        // because the loop variable has moved on by then.
        cell.size(bit_tile_width / 8, 27)
            .fixed()
            .row()
            .center()
            .hover([](Refinement look) { look.color(under_pointer.text).border_color(under_pointer.bit_edge); })
            .on_click([viewer = &viewer, bit] { viewer->select_field_at_bit(bit); });
        cells.child(cell.child(line.payload[byte] >> bit % 8 & 1 ? "1" : "0"));
    }
    auto const caption = text(fmt::format("{:04x}", byte)).line_height(14).text_align(Align::Center);
    caption.border(0, 0, 0, 1, unmarked.bit_edge); // Else nothing shows where a byte ends.
    return div().w(bit_tile_width).fixed().child(caption).child(cells);
}

Element render_hex_byte_cell(Line const& line, std::size_t byte)
{
    auto const cell = div().id({"protocol-byte", byte}).w(hex_cell_width).fixed();
    // Behind the digits, which it would dim otherwise.
    if (auto const marked = line.marked(byte)) {
        // The bar is placed absolutely, so it takes no room and the digits stay where they are in
        // an unmarked cell. It may be narrower than the cell if only part of the byte is marked.
        auto const bar = div().absolute().top(0).bottom(0).left(marked->bar.left).w(marked->bar.width);
        cell.color(marked->mark.text).child(bar.bg(marked->mark.hex_bar));
    }
    return cell.child(fmt::format("{:02x}", line.payload[byte]));
}

Element render_ascii_cell(Line const& line, std::size_t byte)
{
    auto const character = static_cast<char>(line.payload[byte]);
    // Bytes from 0x80 up show as a dot whether or not `char` is signed: they are either negative
    // and below the space, or above `~`.
    bool const printable = character >= ' ' && character <= '~';
    auto const cell = text(printable ? std::string_view(&character, 1) : "·").w(7).fixed();
    if (auto const marked = line.marked(byte))
        cell.bg(marked->mark.character_fill).color(marked->mark.text);
    return cell;
}

} // namespace

Element bit_row(ProtocolViewer& viewer, std::size_t row)
{
    Line const line(viewer.tree, viewer.bit_grid(), row);
    auto const tiles = div().row();
    for (auto byte = line.first; byte < line.end; ++byte)
        tiles.child(render_bit_tile(viewer, line, byte));
    // The padding of 14 matches the caption above the bits and the line height of 27 their cells,
    // so the label stands level with the digits.
    auto const label = text(fmt::format("+{:02x}", line.first)).w(34).fixed().pad(14, 0, 0, 0).line_height(27);
    // From 0x10000 on the label has six characters, as in `+10000`, and the width stays 34.
    if (line.first > 0xffff)
        label.font_size(9);
    return div()
        .id({"protocol-bit-row", row})
        .row()
        .gap(5)
        .font(ui::fonts::code)
        .font_size(11)
        .color(offset_text)
        .nowrap()
        .child(label)
        .child(tiles);
}

Element byte_row(ProtocolViewer const& viewer, std::size_t row)
{
    auto const grid = viewer.byte_grid();
    Line const line(viewer.tree, grid, row);
    // As wide in a short last row as in the others, so that the characters stay in their column.
    auto const hex = div().row().w(hex_cell_width * static_cast<float>(grid.bytes_per_row)).fixed().color(hex_text);
    auto const characters = div()
                                .id({"protocol-characters", row})
                                .row()
                                .w(7 * static_cast<float>(grid.bytes_per_row))
                                .fixed()
                                .color(character_text);
    // Both halves are filled in one pass, so cell n on the left and character n on the right are
    // the same byte. A short last row adds fewer cells to containers of unchanged width.
    for (auto byte = line.first; byte < line.end; ++byte) {
        hex.child(render_hex_byte_cell(line, byte).text_align(Align::Center));
        characters.child(render_ascii_cell(line, byte));
    }
    // The gaps give way first, so that all sixteen characters fit at the window's first size.
    auto const gap = [] { return div().w(10).min_w(0); };
    return div()
        .id({"protocol-byte-row", row})
        .row()
        .items(Align::Center)
        .font(ui::fonts::code)
        .font_size(12)
        .nowrap()
        .child(text(fmt::format("{:04x}", line.first)).w(36).fixed().color(offset_text))
        .children({hex, gap(), div().size(1, 18).fixed().bg(palette::pane_edge), gap(), characters});
}

} // namespace app::protocol_viewer
