/*
 * Paints the open record's bits and bytes on canvases inside two lists of equally high rows. For
 * an index the list asks for, `list_of` builds a `Line` with the row's bytes and marks and hands
 * it to `bit_row` or `byte_row`, whose canvases copy it and paint later. The digits and characters
 * come from a `CellTexts` shared by the rows of a list. The pointer's position on the bits is kept
 * in the viewer: events of the bit list write it, and rows copy it as they are built.
 */
#include "app/protocol_viewer/view/wire_lists.h"

#include "app/protocol_viewer/model/protocol_viewer.h"
#include "app/protocol_viewer/view/palette.h"
#include "toolkit/canvas.h"
#include "ui/foundation/fonts.h"

#include <fmt/core.h>

#include <array>

// A window shows about a thousand cells. They are painted, since as elements they would take half of a frame's time.

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

constexpr float bit_width = bit_tile_width / 8, bit_height = 27, caption_height = 14;
constexpr float character_width = 7, byte_height = 18;

// The values index both `looks` and the tables of `CellTexts`, so a new mark needs a row at the
// same place in `looks`, and `mark_count` must stay last.
enum Mark { Unmarked, Hovered, Selected, UnderPointer, mark_count };

struct MarkLook {
    Color bit_text, bit_edge, bit_fill, hex_text, hex_bar, character_text, character_fill;
};

constexpr Color hovered_text = rgb(0xa9cde0), selected_text = rgb(0xd9f2ff), offset_text = rgb(0x536d82);
// The last row sets only the digit and the edge of a bit. Under the pointer the fill still comes
// from the bit's own mark, and bytes are not looked up with `UnderPointer`.
constexpr MarkLook looks[mark_count] = {
    {rgb(0x7894a9), rgb(0x18394d), {}, rgb(0x7893a9), {}, rgb(0x9db5c7), {}},
    {hovered_text, rgb(0x2b7ea8), rgb(0x0f3f58), hovered_text, rgba(0x174e6f4d), hovered_text, rgba(0x174e6f40)},
    {selected_text, rgb(0x3caee0), rgb(0x145b80), selected_text, rgba(0x174e6fa8), selected_text, rgba(0x174e6f80)},
    {.bit_text = rgb(0xffffff), .bit_edge = rgb(0x56c9ff)},
};

/// In the order of `BitRegion`.
constexpr Color region_fills[] = {rgb(0x10293a), rgb(0x151f3a), rgb(0x0c2424), rgb(0x1b1624)};

/// Shaped text for every possible cell, cached while a record is open.
class CellTexts {
public:
    ShapedLine const& bit(bool value, Mark mark)
    {
        return kept(bits_[mark][value], 11, looks[mark].bit_text, [value] { return value ? "1" : "0"; });
    }

    ShapedLine const& hex(std::uint8_t byte, Mark mark)
    {
        return kept(hex_[mark][byte], 12, looks[mark].hex_text, [byte] { return fmt::format("{:02x}", byte); });
    }

    // Bytes 0x20 to 0x7e show as themselves and the others as a dot: 0x68 gives `h`, 0x04 gives
    // `·`.
    ShapedLine const& character(std::uint8_t byte, Mark mark)
    {
        return kept(characters_[mark][byte], 12, looks[mark].character_text,
                    [byte] { return byte >= ' ' && byte <= '~' ? std::string(1, static_cast<char>(byte)) : "·"; });
    }

private:
    using Shaped = std::shared_ptr<ShapedLine const>;

    // Shapes the words on the first request and returns the stored line from then on. Size and
    // colour are not compared with those of the stored line, so a slot must be asked for with the
    // same ones each time. That holds because the table fixes the size and the mark fixes the
    // colour.
    static ShapedLine const& kept(Shaped& slot, float size, Color color, auto const& words)
    {
        if (!slot)
            slot = shape_line(words(), {.family = ui::fonts::code, .size = size, .color = color});
        return *slot;
    }

    std::array<Shaped, 2> bits_[mark_count];
    // Each table has 4 × 256 slots, which stay empty until a byte value is first painted with that
    // mark.
    std::array<Shaped, 256> hex_[mark_count], characters_[mark_count];
};

void paint_centred(Painter& painter, ShapedLine const& words, Rect cell)
{
    painter.line(words, {cell.center().x - words.width() / 2, cell.center().y - words.height() / 2});
}

/// The bytes of one row, and which of their bits are selected or hovered.
struct Line {
    // The initializers build on one another in the order the fields are declared: `payload` is
    // needed for `bits`, and `bits` for the byte bounds and the two marked ranges. Reordering the
    // fields would read some of them before they are set. Both marked ranges are cut to this row.
    Line(FieldTree const& of, ByteGrid grid, std::size_t row, CellTexts& with)
        : tree(of), texts(with), payload(tree.record()->payload), bits(grid.bits_of_row(row, payload.size())),
          first(bits.start / 8), end(bits.end / 8), selected(tree.selected_bits().within(bits)),
          hovered(tree.hovered_bits().within(bits))
    {}

    // An overlap of one bit is enough, and selected wins over hovered. With bits [7, 11) selected,
    // bytes 0 and 1 both count as selected, though they hold one and three of those bits.
    Mark mark_of(BitRange some) const
    {
        return !some.within(selected).empty() ? Selected : !some.within(hovered).empty() ? Hovered : Unmarked;
    }

    Color region_fill(std::uint64_t bit) const
    {
        // A bit that no field covers is coloured as payload.
        auto const field = tree.cover().field_at(bit);
        auto const region = field ? tree.fields()[*field].region : inspect::BitRegion::Payload;
        return region_fills[static_cast<std::size_t>(region)];
    }

    /// The bounds of the cells of these bits, given the bounds of the whole row.
    Rect cells_of(BitRange some, Rect row) const
    {
        // Offsets count from the row's first bit, not the record's: in a row that starts at bit
        // 56, bits [60, 63) begin four cells in and are three cells wide.
        return {row.x + static_cast<float>(some.start - bits.start) * bit_width, row.y,
                static_cast<float>(some.end - some.start) * bit_width, row.h};
    }

    // The tree and the cache are held by reference, so copies of a line that wait in a canvas
    // still depend on both being alive when it paints.
    FieldTree const& tree;
    CellTexts& texts;
    ByteView payload;
    BitRange bits;
    std::size_t first, end;
    BitRange selected, hovered;
};

/// Paints the colour of the edges first, and over it each cell without its edge. Selected bits share one outline.
void paint_bit_cells(Painter& painter, Line const& line, Rect row, std::optional<Point> pointer)
{
    // Later ranges cover earlier ones, so where a hovered and a selected range overlap, the edge
    // of the selected one shows.
    for (auto const& [bits, mark] :
         {std::pair(line.bits, Unmarked), {line.hovered, Hovered}, {line.selected, Selected}})
        if (!bits.empty())
            painter.rect(line.cells_of(bits, row), looks[mark].bit_edge);
    // One fill for the whole range leaves just the outer edge visible. Since the range was cut to
    // the row, a field that runs on into the next row gets a closed outline in each.
    if (!line.selected.empty())
        painter.rect(line.cells_of(line.selected, row).inset(1), looks[Selected].bit_fill);

    for (auto bit = line.bits.start; bit < line.bits.end; ++bit) {
        auto const cell = line.cells_of({bit, bit + 1}, row);
        auto const mark = line.mark_of({bit, bit + 1});
        bool const pointed_at = pointer && cell.contains(*pointer);
        if (pointed_at)
            painter.rect(cell, looks[UnderPointer].bit_edge);
        // A selected cell already has its fill, and filling it here would bring back the lines
        // between the selected bits. The cell under the pointer is the exception, because its own
        // edge was just painted over that fill.
        if (pointed_at || mark != Selected)
            painter.rect(cell.inset(1), mark == Unmarked ? line.region_fill(bit) : looks[mark].bit_fill);
        // The shift goes by `bit % 8`, so the lowest bit stands on the left: 0x5b reads 1 1 0 1 1
        // 0 1 0.
        paint_centred(painter, line.texts.bit(line.payload[bit / 8] >> bit % 8 & 1, pointed_at ? UnderPointer : mark),
                      cell);
    }
}

/// Paints the offset of each byte, and a tick on its left, since nothing else separates the bytes.
void paint_captions(Painter& painter, Line const& line, Rect row)
{
    for (auto byte = line.first; byte < line.end; ++byte) {
        auto const tile = line.cells_of(BitRange::of_bytes(byte, byte + 1), row);
        painter.rect({tile.x, tile.y, 1, tile.h}, looks[Unmarked].bit_edge);
        // Offsets differ from byte to byte, so they are shaped at each painting and not kept in
        // `CellTexts`.
        auto const offset =
            shape_line(fmt::format("{:04x}", byte), {.family = ui::fonts::code, .size = 11, .color = offset_text});
        paint_centred(painter, *offset, tile);
    }
}

void paint_hex_cells(Painter& painter, Line const& line, Rect row)
{
    for (auto byte = line.first; byte < line.end; ++byte) {
        Rect const cell{row.x + static_cast<float>(byte - line.first) * hex_cell_width, row.y, hex_cell_width, row.h};
        // The bar has a left and a width of its own and need not fill the cell when a field covers
        // part of the byte. For an unmarked byte the hovered range is asked, which has no bit in
        // it.
        auto const mark = line.mark_of(BitRange::of_bytes(byte, byte + 1));
        // The bar is painted before the digits, since it would dim them.
        if (auto const bar = Bar::of(mark == Selected ? line.selected : line.hovered, byte))
            painter.rect({cell.x + bar->left, cell.y, bar->width, cell.h}, looks[mark].hex_bar);
        paint_centred(painter, line.texts.hex(line.payload[byte], mark), cell);
    }
}

void paint_character_cells(Painter& painter, Line const& line, Rect row)
{
    for (auto byte = line.first; byte < line.end; ++byte) {
        Rect const cell{row.x + static_cast<float>(byte - line.first) * character_width, row.y, character_width, row.h};
        auto const mark = line.mark_of(BitRange::of_bytes(byte, byte + 1));
        // Here the whole cell is filled, even if only some of the byte's bits are marked.
        painter.rect(cell, looks[mark].character_fill);
        paint_centred(painter, line.texts.character(line.payload[byte], mark), cell);
    }
}

// The line is captured by value, because the one passed in lives only while its row is built, and
// painting happens after that.
Element painted(Line const& line, void (*paint)(Painter&, Line const&, Rect))
{
    return canvas([line, paint](Painter& painter, Rect row) { paint(painter, line, row); });
}

Element bit_row(ProtocolViewer& viewer, Line const& line)
{
    // The padding on top is as high as the captions, which brings the label level with the digits.
    // From 0x10000 on it has six characters, as in `+10000`, and gets a smaller font to fit the
    // same width.
    auto const label = text(fmt::format("+{:02x}", line.first)).w(34).fixed().pad(caption_height, 0, 0, 0);
    label.line_height(bit_height).font_size(line.first > 0xffff ? 9 : 11);
    // The pointer's position is copied here, so a row shows a new position only after it is built
    // again.
    auto const cells = canvas([line, pointer = viewer.pointer_on_bits](Painter& painter, Rect row) {
        paint_bit_cells(painter, line, row, pointer);
    });
    cells.id({"protocol-bits", line.first})
        .h(bit_height)
        .cursor(Cursor::Hand)
        .on_click([viewer = &viewer, first = line.bits.start](Event const& click) {
            // The cast drops the fraction: with cells 8 wide, a click 52 from the left edge gives
            // 6.5 and selects at the row's seventh bit.
            viewer->select_field_at_bit(first + static_cast<std::uint64_t>((click.x - click.bounds.x) / bit_width));
        });
    // The width follows from the number of bits, so a short last row is narrower and has no cells
    // to click beyond the payload.
    auto const tiles = div().w(line.cells_of(line.bits, {}).w).fixed();
    return div().row().gap(5).child(label).child(
        tiles.child(painted(line, paint_captions).h(caption_height)).child(cells));
}

Element byte_row(Line const& line, std::size_t bytes_per_row)
{
    // A short last row is as wide as the others, so that its characters stay in their column.
    auto const cells = [count = static_cast<float>(bytes_per_row)](Element row, float cell_width) {
        return row.size(count * cell_width, byte_height).fixed();
    };
    // The gaps can shrink, so that all sixteen characters fit at the window's first size.
    auto const gap = [] { return div().w(10).min_w(0); };
    return div()
        .row()
        .items(Align::Center)
        .children({
            text(fmt::format("{:04x}", line.first)).w(36).fixed().font_size(12),
            cells(painted(line, paint_hex_cells), hex_cell_width).id({"protocol-bytes", line.first}),
            gap(),
            div().size(1, byte_height).fixed().bg(palette::pane_edge),
            gap(),
            cells(painted(line, paint_character_cells), character_width).id({"protocol-characters", line.first}),
        });
}

Element list_of(ProtocolViewer const& viewer, Scroll const& scroll, ByteGrid grid, Fn<Element(Line const&)> row)
{
    // The row callback can outlive this call, so it holds the grid and `row` by value and the tree
    // by address. The cache is element state, which lets shaped text be reused when the list is
    // built again.
    auto const list = uniform_list(scroll, grid.row_count(viewer.tree.record()->payload.size()), grid.row_height,
                                   [tree = &viewer.tree, grid, row, texts = element_state<CellTexts>("cell-texts")](
                                       std::size_t index) { return row(Line(*tree, grid, index, *texts)); });
    return list.pad_y(grid.padding).font(ui::fonts::code).color(offset_text).nowrap();
}

} // namespace

Element bit_list(ProtocolViewer& viewer)
{
    // The events need the address, since they write the position that `bit_row` later reads from
    // the viewer. A change of hover drops it, so that no cell stays lit once the pointer is gone.
    auto* const pointer = &viewer.pointer_on_bits;
    return list_of(viewer, viewer.bit_scroll, viewer.bit_grid(),
                   [viewer = &viewer](Line const& line) { return bit_row(*viewer, line); })
        .pad_x(viewer.bit_grid().padding)
        .on(Event::Move, [pointer](Event const& move) { *pointer = move.position(); })
        .on_hover([pointer] { pointer->reset(); });
}

Element byte_list(ProtocolViewer const& viewer)
{
    auto const grid = viewer.byte_grid();
    return list_of(viewer, viewer.byte_scroll, grid,
                   [grid](Line const& line) { return byte_row(line, grid.bytes_per_row); })
        .pad_x(9);
}

} // namespace app::protocol_viewer
