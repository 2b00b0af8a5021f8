/*
 * Checks the copied text and the highlighted ranges of selections that run in either direction,
 * past the end of a row, or over rows that are not there.
 */
#include "ui/foundation/text_selection.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

TEST(TranscriptSelection, CopiesTheSelectedTextAcrossRows)
{
    struct Case {
        char const* name;
        TextPosition anchor, head;
        std::optional<std::string> text;
    };
    // Row 4 is missing, so a selection from row 3 to row 5 must join the two with a single line
    // break.
    RowText const rows[] = {{3, "three"}, {5, "five"}, {6, "sëx"}, {7, "seven"}};
    Case const cases[] = {
        {"a caret", {3, 2}, {3, 2}, std::nullopt},
        {"within a row, backwards", {3, 4}, {3, 1}, "hre"},
        {"over a hidden row", {3, 2}, {5, 2}, "ree\nfi"},
        {"upwards", {7, 1}, {5, 3}, "e\nsëx\ns"},
        {"from beyond a row's end", {3, 99}, {5, 99}, "\nfive"},
        {"from a row that was trimmed away", {1, 4}, {3, 2}, "th"},
        {"into a character", {5, 0}, {6, 2}, "five"},
        {"only rows that are gone", {8, 0}, {9, 4}, std::nullopt},
    };
    for (auto const& c : cases)
        EXPECT_EQ((TranscriptSelection{c.anchor, c.head}.selected_text(rows)), c.text) << c.name;
}

TEST(TranscriptSelection, ReturnsTheSelectedRangeOfEachRow)
{
    TranscriptSelection const upwards{TextPosition{5, 2}, TextPosition{3, 1}};
    EXPECT_EQ(upwards.selected_range(2, "abc"), std::nullopt);
    EXPECT_EQ(upwards.selected_range(3, "abc"), (ByteRange{1, 3}));
    // The selection starts at offset 1, which is already the end of "a", so nothing is left to
    // highlight.
    EXPECT_EQ(upwards.selected_range(3, "a"), std::nullopt);
    EXPECT_EQ(upwards.selected_range(4, "abc"), (ByteRange{0, 3}));
    // Offset 2 falls inside "ë" and moves back to 1.
    EXPECT_EQ(upwards.selected_range(5, "aë"), (ByteRange{0, 1}));
    EXPECT_EQ(upwards.selected_range(6, "abc"), std::nullopt);
}

} // namespace
} // namespace ui
