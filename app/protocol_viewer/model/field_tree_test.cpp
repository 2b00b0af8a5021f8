/*
 * Checks folding, searching, selecting and the mapping of bits to fields on one small nested
 * record. Each test starts with that record open, nothing folded and field 0 selected, and refers
 * to fields by their index in message(). Times are passed as {}, since only the resulting rows
 * matter here.
 */
#include "app/protocol_viewer/model/field_tree.h"

#include <gmock/gmock.h>

namespace app::protocol_viewer {
namespace {

using testing::ElementsAre;

std::shared_ptr<inspect::InspectedRecord const> message()
{
    // The numbers are first bit, end bit (exclusive) and depth. Field 6 isn't exact, and bits 51
    // to 55 and 72 to 79 lie in no child of the payload.
    return std::make_shared<inspect::InspectedRecord>(
        inspect::InspectedRecord{.fields = {
                                     {"route", "chat", "route", 0, 11, 0},
                                     {"route.command_id", "27", "uint6", 0, 6, 1},
                                     {"payload", "join", "struct", 11, 80, 0},
                                     {"payload.sender", "2 fields", "struct", 11, 51, 1},
                                     {"payload.sender.realm", "1", "uint8", 11, 19, 2},
                                     {"payload.sender.name", "Ömer", "string", 19, 51, 2},
                                     {"payload.sender.name.guess", "?", "string", 19, 51, 3, false},
                                     {"payload.body", "hi", "string", 56, 72, 1},
                                     {"payload.last", "i", "uint8", 64, 72, 1},
                                 }});
}

struct Tree : testing::Test {
    Tree() { tree.open(message()); }
    auto const& shown() const { return tree.rows.indices(); }

    FieldTree tree;
};

TEST_F(Tree, FoldsAreKeptByPathAcrossRecords)
{
    tree.toggle(3, {});
    tree.toggle(2, {});
    EXPECT_THAT(shown(), ElementsAre(0, 1, 2));
    tree.open(nullptr);
    tree.open(message());
    EXPECT_THAT(shown(), ElementsAre(0, 1, 2));
    // Field 3 was folded first and stays folded inside its unfolded parent, so 4 to 6 remain
    // hidden.
    tree.toggle(2, {});
    EXPECT_THAT(shown(), ElementsAre(0, 1, 2, 3, 7, 8));
}

TEST_F(Tree, ASearchShowsMatchesAndTheirAncestorsEvenIfFolded)
{
    tree.toggle(2, {});
    // A match brings in its ancestors but not its children: Ömer is field 5, so 2 and 3 appear and
    // 6 doesn't. The empty search brings the fold back.
    std::pair<char const*, std::vector<ui::RowId>> const searches[] = {
        {"öMER", {2, 3, 5}}, {"uint", {0, 1, 2, 3, 4, 8}}, {"string hi", {2, 7}}, {"  ", {}}, {"", {0, 1, 2}}};
    for (auto const& [text, rows] : searches) {
        tree.set_filter(text, {});
        EXPECT_EQ(shown(), rows) << text;
    }
}

TEST_F(Tree, LeftFoldsOrSelectsTheParentAndRightUnfoldsOrSelectsTheChild)
{
    std::vector<std::string> way;
    auto const note = [&](bool acted) {
        auto const index = tree.selected_index();
        // A + marks a field that is folded.
        way.push_back(acted ? std::to_string(index) + (tree.is_collapsed(index) ? "+" : "") : "no");
    };
    tree.select(4);
    for (int times = 0; times < 5; ++times)
        note(tree.collapse_or_parent({}));
    for (int times = 0; times < 5; ++times)
        note(tree.expand_or_first_child({}));
    // Unfolding 2 leaves 3 folded, so Right has to unfold 3 before it can reach 4.
    EXPECT_THAT(way, ElementsAre("3", "3+", "2", "2+", "no", "2", "3+", "3", "4", "no"));
}

TEST_F(Tree, ABitBelongsToTheDeepestAndThenTheLastExactField)
{
    // Bit 19 goes to 5 although 6 is deeper, because 6 isn't exact. Bit 64 lies in both 7 and 8 at
    // the same depth, so the later one wins.
    std::pair<std::uint64_t, std::optional<std::size_t>> const bits[] = {
        {0, 1}, {5, 1}, {6, 0}, {11, 4}, {19, 5}, {50, 5}, {51, 2}, {63, 7}, {64, 8}, {72, 2}, {80, std::nullopt}};
    for (auto const& [bit, field] : bits)
        EXPECT_EQ(tree.cover().field_at(bit), field) << bit;
}

TEST_F(Tree, OnlyFieldsWithAnExactRangeHighlightBits)
{
    tree.select(6);
    tree.hovered_field = 4;
    EXPECT_TRUE(tree.selected_bits().empty());
    EXPECT_EQ(tree.hovered_bits(), (BitRange{11, 19}));
    tree.select(4);
    EXPECT_TRUE(tree.hovered_bits().empty());
}

} // namespace
} // namespace app::protocol_viewer
