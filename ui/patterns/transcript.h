#pragma once

#include "toolkit/scroll.h"
#include "ui/foundation/scrollbar.h"
#include "ui/foundation/selectable_text.h"

namespace ui {

/// The box in which every game shows a conversation, with the rows aligned to its bottom. Only the rows in view are
/// built.
struct TranscriptViewport {
    toolkit::Id id;
    toolkit::Family font;
    ScrollbarStyle scrollbar_style;
    std::shared_ptr<TranscriptSelection> selection;
    toolkit::Scroll scroll; ///< without one, the transcript shows its last rows and does not scroll
    toolkit::Rows rows;

    /// Covers the parent.
    toolkit::Element render() const;
};

namespace transcript {

inline constexpr float timestamp_width = 68;
inline constexpr float row_gap = 5;

/// Small text that does not shrink.
toolkit::Element text_cell(std::string_view, toolkit::Family, toolkit::Color);
/// A `text_cell` of fixed width, so that the texts after it line up from row to row.
toolkit::Element timestamp_cell(std::string_view, toolkit::Family, toolkit::Color);

/// The pieces of a line from left to right. Only `text` and `text_color` are required.
struct RowPieces {
    toolkit::Element timestamp;
    std::vector<toolkit::Element> labels;
    toolkit::Element portrait;
    toolkit::Color text_color;
    toolkit::Element text; ///< a `selectable_text`
};

toolkit::Element row(RowPieces const&);

/// The text between two horizontal rules where the user has entered a channel.
struct Divider {
    std::string time; ///< may be empty
    std::string_view words;
    std::string channel;
    std::string head_count;

    /// The text to copy, which leaves out the time.
    std::string sentence() const;
};

struct DividerLook {
    toolkit::Family font;
    toolkit::Color rule, words, channel, aside;
    float word_gap;
};

toolkit::Element divider_row(DividerLook const&, Divider const&);

/// Estimates the height of a `row` with a text of this many bytes, for `Rows::guess`.
float guess_row_height(size_t text_size, float width);

} // namespace transcript
} // namespace ui
