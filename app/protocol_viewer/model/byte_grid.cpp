#include "app/protocol_viewer/model/byte_grid.h"

namespace app::protocol_viewer {
namespace {

constexpr float bitstream_padding = 12;
constexpr float bit_label_with_gap = 34 + 5;
constexpr float most_tiles = 32;
/// Fits the offset, sixteen bytes and their characters, with the smallest gaps between them.
constexpr float full_payload_row_width = 546;

} // namespace

ByteGrid ByteGrid::bitstream(float width)
{
    float const tiles = (width - 2 * bitstream_padding - bit_label_with_gap) / bit_tile_width;
    return {static_cast<std::size_t>(std::clamp(tiles, 1.f, most_tiles)), 51, bitstream_padding};
}

// A column that is too narrow for 16 bytes shows 8 in a row, so that no byte is cut off at the edge.
ByteGrid ByteGrid::payload(float width)
{
    return {width >= full_payload_row_width ? 16u : 8u, 24, 7};
}

BitRange ByteGrid::bits_of_row(std::size_t row, std::size_t bytes) const
{
    return BitRange::of_bytes(row * bytes_per_row, std::min((row + 1) * bytes_per_row, bytes));
}

void ByteGrid::reveal(BitRange bits, toolkit::ScrollState& scroll) const
{
    if (bits.empty())
        return;
    auto const first = bits.start / 8 / bytes_per_row, last = (bits.end - 1) / 8 / bytes_per_row;
    auto const top_in_view = [&](std::size_t row) { return padding + static_cast<float>(row) * row_height + scroll.y; };
    if (top_in_view(first) < 0 || top_in_view(last + 1) > scroll.height)
        scroll.to_item(first, toolkit::Reveal::Top);
}

std::optional<Bar> Bar::of(BitRange bits, std::size_t byte)
{
    auto const marked = bits.within(BitRange::of_bytes(byte, byte + 1));
    if (marked.empty())
        return std::nullopt;
    constexpr float bit_width = hex_cell_width / 8;
    return Bar{static_cast<float>(marked.start % 8) * bit_width,
               static_cast<float>(marked.end - marked.start) * bit_width};
}

} // namespace app::protocol_viewer
