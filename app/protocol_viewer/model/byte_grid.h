#pragma once

#include "app/protocol_viewer/model/bit_cover.h"
#include "toolkit/scroll.h"

namespace app::protocol_viewer {

inline constexpr float hex_cell_width = 23;
inline constexpr float bit_tile_width = 64;

/// How the bytes of a record are divided into the rows of a list.
struct ByteGrid {
    std::size_t bytes_per_row = 1;
    float row_height = 0;
    float padding = 0; ///< above the first row and below the last

    // The grids for a column of this width.
    static ByteGrid bitstream(float width);
    static ByteGrid payload(float width);

    std::size_t row_count(std::size_t bytes) const { return (bytes + bytes_per_row - 1) / bytes_per_row; }
    float height(std::size_t bytes) const { return static_cast<float>(row_count(bytes)) * row_height + 2 * padding; }
    /// The bits in a row of a record that has this many bytes.
    BitRange bits_of_row(std::size_t row, std::size_t bytes) const;
    /// Scrolls the first of these bits to the top, unless all of them are in view.
    void reveal(BitRange, toolkit::ScrollState&) const;
};

/// The part of a byte's hexadecimal cell that is highlighted for some of its bits.
struct Bar {
    float left = 0, width = 0;

    /// None if the byte has none of these bits.
    static std::optional<Bar> of(BitRange, std::size_t byte);
    bool operator==(Bar const&) const = default;
};

} // namespace app::protocol_viewer
