/*
 * Builds small element trees in a test window and compares the bounds they get with rectangles
 * worked out by hand. Three of the tests are tables of cases that `check` runs, each case in a
 * window of its own, so no layout state passes from one to the next. Rectangles read as x, y,
 * width and height, measured from the window's top left corner. The two remaining tests build one
 * window each, for text wrapping and for the number of layouts that deep nesting costs.
 */
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

Element item()
{
    return div().id("item");
}
Element box(float w, float h)
{
    return div().size(w, h);
}

struct Case {
    char const* name;
    // A plain function pointer, so the lambdas in the tables must not capture anything.
    Element (*build)();
    Rect expected; ///< of "item", in a window of 200 by 100
};

void check(std::span<Case const> cases)
{
    for (auto const& [name, build, expected] : cases) {
        // The capture copies the pointer under its own name, because a structured binding can't be
        // captured directly before C++20.
        TestWindow const window([build = build](Window&) { return build(); }, 200, 100);
        // The cases share this one line, so the name is what tells which of them failed.
        EXPECT_EQ(window.bounds("item"), expected) << name;
    }
}

TEST(Layout, DistributesSpaceOnTheMainAxis)
{
    // Two cases traced: with a gap of 20, shares of 1 and 2 split the remaining 180 into 60 and
    // 120, so the item begins at 60 + 20 = 80. Widths of 300 and 100 exceed 200 by 200, and each
    // child gives up space in proportion to its size: 150 and 50 are lost, 150 and 50 remain. If
    // the item is fixed, the box alone loses the 200.
    Case const cases[] = {
        {"a stack gives the full width",
         [] { return div().pad(10).child(box(5, 20)).child(item().h(30)); },
         {10, 30, 180, 30}},
        {"a stack never shrinks", [] { return div().child(box(5, 80)).child(item().h(80)); }, {0, 80, 200, 80}},
        {"columns shrink children", [] { return div().col().child(box(5, 80)).child(item().h(80)); }, {0, 50, 200, 50}},
        {"children grow in proportion to their shares",
         [] { return div().row().gap(20).child(div().flex1()).child(item().flex1().grow(2)); },
         {80, 0, 120, 100}},
        {"space beyond one child's maximum goes to the other",
         [] { return div().row().child(div().flex1().max_w(30)).child(item().flex1()); },
         {30, 0, 170, 100}},
        {"one child's minimum takes space from the other",
         [] { return div().row().child(div().flex1().min_w(150)).child(item().flex1()); },
         {150, 0, 50, 100}},
        {"shrinking by size", [] { return div().row().child(box(300, 5)).child(item().w(100)); }, {150, 0, 50, 100}},
        {"a fixed child",
         [] { return div().row().child(box(300, 5)).child(item().w(100).fixed()); },
         {100, 0, 100, 100}},
        {"a child doesn't shrink below its content",
         [] { return div().row().child(item().child(box(150, 5))).child(box(150, 5)); },
         {0, 0, 150, 100}},
        {"a clipping child shrinks below its content",
         [] { return div().row().child(item().clip().child(box(150, 5))).child(box(150, 5)); },
         {0, 0, 100, 100}},
        {"a child with its own minimum shrinks below its content",
         [] { return div().row().child(item().min_w(0).child(box(150, 5))).child(box(150, 5)); },
         {0, 0, 100, 100}},
        {"space between the children",
         [] {
             // The children take 60 of 200, and the free 140 makes two gaps of 70, so the item
             // begins at 20 + 70 = 90.
             return div().row().justify(Justify::Between).children({box(20, 5), item().w(20), box(20, 5)});
         },
         {90, 0, 20, 100}},
        {"an automatic margin",
         [] { return div().row().child(box(20, 5)).child(item().w(20).margin_left(automatic)); },
         {180, 0, 20, 100}},
        {"a negative margin",
         [] { return div().row().child(box(20, 5)).child(item().w(20).margin_left(-8)); },
         {12, 0, 20, 100}},
        {"wrapping",
         [] {
             // The two boxes and the gap fill the line exactly, 95 + 10 + 95 = 200, so even an
             // item 1 wide must wrap. It lies below the taller box and the line gap: 30 + 4 = 34.
             return div().row().wrap().gap(10, 4).children({box(95, 20), box(95, 30), item().size(1, 5)});
         },
         {0, 34, 1, 5}},
        {"a column as high as its content keeps a flexible child",
         [] { return div().child(item().col().child(div().flex1().child(box(5, 40)))); },
         {0, 0, 200, 40}},
        {"a column at its maximum height shrinks its children",
         [] {
             // Of the maximum of 60 the fixed box keeps 20. The scrolling item may shrink below
             // its content of 500 and gets the other 40.
             return div().child(
                 div().col().max_h(60).child(box(5, 20).fixed()).child(item().scroll().child(box(5, 500))));
         },
         {0, 20, 200, 40}},
        {"rounded thirds leave no gap",
         [] {
             // Edges are rounded, not widths: 66.67 becomes 67 and 133.33 becomes 133, so the
             // middle child is 66 wide and touches both neighbours.
             return div().row().children({div().flex1(), item().flex1(), div().flex1()});
         },
         {67, 0, 66, 100}},
    };
    check(cases);
}

TEST(Layout, AlignsChildrenAndAppliesInsets)
{
    // Centring halves the free space even when it is negative: (100 - 140) / 2 = -20 puts a child
    // that is too high equally far beyond both edges. Negative insets work likewise: `right(-8)`
    // in a parent 50 wide puts the item's right edge at 58, so an item 10 wide begins at 48.
    Case const cases[] = {
        {"centred", [] { return div().center().child(item().size(20, 10)); }, {90, 45, 20, 10}},
        {"centred though too large",
         [] { return div().row().center().child(item().size(20, 140)); },
         {90, -20, 20, 140}},
        {"own alignment", [] { return div().row().child(item().size(20, 10).self(Align::End)); }, {0, 90, 20, 10}},
        {"a child as wide as its content",
         [] {
             // Width is 10 + 3 + 10 for the boxes and gap plus 2 + 1 on either side for padding
             // and border, 29 in all. Height is the taller box plus the same 6, so 15.
             return div()
                 .items(Align::Start)
                 .child(item().row().gap(3).pad(2).border(1, {}).children({box(10, 5), box(10, 9)}));
         },
         {0, 0, 29, 15}},
        {"stretched to the tallest",
         [] { return div().child(div().row().child(box(10, 40)).child(item().w(10))); },
         {10, 0, 10, 40}},
        {"percent of a stretched parent",
         [] { return div().row().child(div().w(50).child(item().size(pct(150), pct(50)))); },
         {0, 0, 75, 50}},
        {"an offset moves the element", [] { return div().child(item().h(10).top(5).right(3)); }, {-3, 5, 200, 10}},
        {"an offset moves no neighbour",
         [] { return div().child(box(5, 10).top(5)).child(item().h(10)); },
         {0, 10, 200, 10}},
        {"cover lies within the border",
         [] { return div().border(2, {}).pad(10).child(item().cover()); },
         {2, 2, 196, 96}},
        {"insets place an item outside its parent",
         [] { return div().child(box(50, 50).child(item().absolute().right(-8).top(-4).child(box(10, 6)))); },
         {48, -4, 10, 6}},
        {"a percentage places an item above its parent",
         [] { return div().pad(40).child(box(50, 20).child(item().absolute().bottom(pct(100)).size(pct(100), 30))); },
         {40, 10, 50, 30}},
        {"absolute without insets follows the alignment",
         [] { return div().row().center().child(item().absolute().size(20, 10)); },
         {90, 45, 20, 10}},
        {"`around` takes over the place of its content",
         [] { return div().row().child(box(30, 5)).child(div().around(item().flex1().margin(5, 5, 5, 5))); },
         {35, 5, 160, 90}},
        {"content built from the bounds",
         [] { return div().pad(10).child(with_bounds([](Rect r) { return item().size(r.w / 2, r.h); }).h(30)); },
         {10, 10, 90, 30}},
    };
    check(cases);
}

Element wide_picture()
{
    // Four bytes for each pixel of a picture 40 wide and 20 high. The cases below rely on this
    // proportion of 2 to 1.
    return image(picture({40, 20, Bytes(40 * 20 * 4)})).id("item");
}

TEST(Layout, ImagesKeepTheirProportion)
{
    // One given or limited side determines the other: a width of 100 gives a height of 50, and a
    // maximum height of 10 gives a width of 20. A missing file still leaves an element with
    // bounds, of size zero.
    Case const cases[] = {
        {"the image's own size", [] { return div().child(wide_picture()); }, {0, 0, 40, 20}},
        {"height from the width", [] { return div().child(wide_picture().w(100)); }, {0, 0, 100, 50}},
        {"width from the height", [] { return div().row().child(wide_picture().h(30)); }, {0, 0, 60, 30}},
        {"within a maximum width", [] { return div().child(wide_picture().max_w(10)); }, {0, 0, 10, 5}},
        {"within a maximum height", [] { return div().child(wide_picture().max_h(10)); }, {0, 0, 20, 10}},
        {"a missing file", [] { return div().child(image(asset("nothing.png")).id("item")); }, {0, 0, 0, 0}},
    };
    check(cases);
}

TEST(Layout, TextWrapsInTheRemainingWidth)
{
    // At 6 pixels a character, "label" takes 30 of the 120 and leaves 90, which is 15 characters.
    // The words then break after "three" and after "six", giving three lines of 20. Unwrapped they
    // need 33 characters, or 198 pixels, so the text with an ellipsis is too long for its single
    // line.
    constexpr std::string_view words = "one two three four five six seven";
    TestWindow const window(
        [=](Window&) {
            return div()
                .font(family("monospace"))
                .font_size(10)
                .line_height(20)
                .child(
                    div().row().items(Align::Start).child(text("label").id("label")).child(text(words).id("wrapped")))
                .child(text(words).id("cut").ellipsis())
                .child(div()
                           .row()
                           .items(Align::Baseline)
                           .child(text("a").id("low").pad(30, 0, 0, 0))
                           .child(text("b").id("beside")));
        },
        120, 200);

    EXPECT_EQ(window.bounds("label"), (Rect{0, 0, 30, 20}));
    EXPECT_EQ(window.bounds("wrapped"), (Rect{30, 0, 90, 60}));
    EXPECT_EQ(window.bounds("cut").h, 20);
    // The padding of 30 lowers the baseline of "low" but not the top of its box, so its neighbour
    // must move down by 30 to share that baseline.
    EXPECT_EQ(window.bounds("beside").y, window.bounds("low").y + 30);
}

TEST(Layout, LayoutCountGrowsAtMostQuadraticallyWithDepth)
{
    // Guards against repeated measuring that multiplies: if each level laid out its child just
    // twice, 30 levels would need 2^30 layouts, about a billion. The limit here is 900.
    constexpr size_t depth = 30;
    TestWindow const window([](Window&) {
        Element inner = text("deep down");
        for (size_t level = 0; level < depth; ++level)
            inner = (level % 2 ? div().row() : div().col()).grow().child(inner).child(box(2, 30 + 3 * level));
        return div().child(inner);
    });
    EXPECT_LT(window.counts().layouts, depth * depth);
}

} // namespace
} // namespace toolkit
