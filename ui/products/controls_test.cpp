/*
 * Tests the check boxes, the animated list row and the letter spacing by drawing them in a small
 * window. `showing` puts one piece into that window, and the tests compare the text, the pixels or
 * the element bounds that come out.
 */
#include "ui/products/controls.h"

#include "toolkit/testing/test_window.h"
#include "ui/patterns/list_rows.h"
#include "ui/products/letter_spacing.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

TestWindow showing(std::function<Element()> piece)
{
    // `Align::Start` keeps a piece from being stretched to the width of the column, so that a
    // measured label has its own width.
    return TestWindow([piece](Window&) { return div().col().items(Align::Start).bg(rgb(0)).child(piece()); }, 120, 80);
}

TEST(CheckBox, DrawsItsTickUpToTheProgress)
{
    auto const mark = [](bool checked, float progress) {
        return showing([=] { return settings_checkbox_row(ProductKind::Remastered, checked, progress); }).read();
    };
    EXPECT_EQ(mark(true, 0.5f), "[  ]");
    EXPECT_EQ(mark(true, 0.51f), "[✓]");
    EXPECT_EQ(mark(false, 1), "[  ]");

    // These two games paint the tick on a canvas, which leaves no text to read, so whole images
    // are compared.
    for (auto const product : {ProductKind::StarCraft2, ProductKind::Warcraft3}) {
        auto const box = [product](bool checked, float progress) {
            return showing([=] { return settings_checkbox_row(product, checked, progress); }).pixels().rgba;
        };
        EXPECT_TRUE(box(true, 0.02f) == box(true, 0));
        EXPECT_TRUE(box(true, 0.5f) != box(true, 0) && box(true, 0.5f) != box(true, 1));
        EXPECT_TRUE(box(true, 7) == box(true, 1));
        EXPECT_TRUE(box(false, 1) == box(false, 0));
    }
}

TEST(AnimatedListRow, OpensAndClosesItsSlot)
{
    struct Case {
        RowPhase phase;
        float progress, slot_height;
        Point content;
    };
    // The open slot is 40 + 10 = 50 high. A progress of 0.2 gives 10 and 0.5 gives 25, while a
    // static row ignores its progress.
    constexpr Case cases[] = {
        {RowPhase::Static, 0.3f, 50, {0, 0}},
        {RowPhase::Entering, 0.2f, 10, {0, -8}},
        {RowPhase::Entering, 1, 50, {0, 0}},
        {RowPhase::Leaving, 0.5f, 25, {-9, 0}},
    };
    for (auto const& c : cases) {
        auto const window = showing([c] {
            RowSlot const slot{.phase = c.phase, .progress = c.progress, .row_height = 40, .extra_height = 10};
            return animated_list_row(div().id("content").full(), slot).id("slot");
        });
        EXPECT_FLOAT_EQ(window.bounds("slot").h, c.slot_height);
        // The content is moved but keeps its full size while the slot around it shrinks.
        EXPECT_EQ(window.bounds("content"), (Rect{c.content.x, c.content.y, 120, 40}));
    }
}

TEST(LetterSpacing, GivesEachCharacterACellAndEachSpaceAnEmptyCell)
{
    EXPECT_EQ(showing([] { return letter_spaced_text("É 😀!", 2); }).read(), "É | 😀 | !");
    auto const width = [](char const* text) {
        return showing([text] { return letter_spaced_label(text, 4, 10).id("label"); }).bounds("label").w;
    };
    // The letters cancel out in the subtraction. What remains is the empty cell of 10 and one more
    // gap of 4.
    EXPECT_EQ(width("A B") - width("AB"), 10 + 4);
}

} // namespace
} // namespace ui
