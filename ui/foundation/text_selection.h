#pragma once

#include "toolkit/color.h"
#include "toolkit/geometry.h"
#include "ui/foundation/text_offsets.h"

#include <compare>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace ui {

inline constexpr toolkit::Color text_selection_color = toolkit::rgba(0x17699dcc);

/// A place in a column of texts. Row keys ascend in display order, and a row never changes its key.
struct TextPosition {
    uint64_t row_key = 0;
    size_t offset = 0;

    auto operator<=>(TextPosition const&) const = default;
};

/// A stretch of a text that opens an address when clicked.
struct TextLink {
    ByteRange range;
    std::string url;

    bool operator==(TextLink const&) const = default;
};

/// The plain text of one row, for copying.
struct RowText {
    uint64_t row_key = 0;
    std::string text;

    bool operator==(RowText const&) const = default;
};

/// The selection across the rows of a transcript or the blocks of a document, which the owner shares with all of them.
struct TranscriptSelection {
    /// The link under a press, which opens at the release unless the pointer has moved away.
    struct PressedLink {
        toolkit::Point place;
        std::string url;
    };

    std::optional<TextPosition> anchor, head;
    std::optional<PressedLink> pressed_link;
    bool dragging = false;
    /// The newest row at the press. Later rows appear after the drag, since they would move the text under the pointer.
    uint64_t last_row = 0;

    bool has_selection() const { return anchor && head && *anchor != *head; }
    void clear_selection() { *this = {}; }

    /// The selected range of one row, for highlighting.
    std::optional<ByteRange> selected_range(uint64_t row_key, std::string_view text) const;
    /// The selected text of the given rows, one line for each row.
    std::optional<std::string> selected_text(std::span<RowText const> rows) const;
};

} // namespace ui
