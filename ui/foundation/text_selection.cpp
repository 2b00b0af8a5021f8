/*
 * Works out which part of each row a selection covers, for highlighting and for copying. Both
 * start from `cut_of`, which puts the two ends in display order and limits them to the row's
 * length.
 */
#include "ui/foundation/text_selection.h"

#include <algorithm>

namespace ui {
namespace {

/// The selected range of a row with this length; none for a row outside the selection.
std::optional<ByteRange> cut_of(TranscriptSelection const& selection, uint64_t row_key, size_t length)
{
    if (!selection.has_selection())
        return std::nullopt;
    auto const [first, last] = std::minmax(*selection.anchor, *selection.head);
    if (row_key < first.row_key || row_key > last.row_key)
        return std::nullopt;
    // With a selection from {3, 2} to {5, 2}, row 3 is cut from byte 2 to its end, row 4 is taken
    // whole, and row 5 gives its first two bytes.
    return ByteRange{row_key == first.row_key ? std::min(first.offset, length) : 0,
                     row_key == last.row_key ? std::min(last.offset, length) : length};
}

} // namespace

std::optional<ByteRange> TranscriptSelection::selected_range(uint64_t row_key, std::string_view text) const
{
    auto const range = floor_boundaries(text, cut_of(*this, row_key, text.size()).value_or(ByteRange{}));
    if (range.empty())
        return std::nullopt;
    return range;
}

std::optional<std::string> TranscriptSelection::selected_text(std::span<RowText const> rows) const
{
    std::string lines;
    std::string_view separator;
    for (auto const& [row_key, text] : rows) {
        auto const cut = cut_of(*this, row_key, text.size());
        // A row whose cut would split a character is left out here, whereas `selected_range` moves
        // the cut back.
        if (!cut || *cut != floor_boundaries(text, *cut))
            continue;
        lines.append(separator).append(cut->of(text));
        separator = "\n";
    }
    if (lines.empty())
        return std::nullopt;
    return lines;
}

} // namespace ui
