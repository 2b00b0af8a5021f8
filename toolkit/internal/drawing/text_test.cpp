/*
 * Checks which faces fonts load, how shaped lines map bytes to pixels, and how text elements wrap,
 * draw and report the pointer. In the monospace style, letters are 6 wide and rows 20 high, so an
 * expected x is six times the number of letters before it, while indices count UTF-8 bytes. The
 * line tests call `shape_line` directly; the element tests build a `TestWindow` from a callback
 * and read bounds, pixels or events from it.
 */
#include "system/testing/results.h"
#include "toolkit/internal/drawing/fonts.h"
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

/// Each letter is 6 pixels wide.
TextStyle const mono{.family = family("monospace"), .size = 10, .line_height = 20};

Element in_mono(Element element)
{
    return element.font(mono.family).font_size(mono.size).line_height(mono.line_height);
}

TEST(Fonts, EachFamilyIsDrawnByItsOwnFace)
{
    must(load_fonts());
    for (auto const& [name, drawn_by] : {std::pair{"BlizzardGlobal", "Ombrivantel Text"},
                                         {"Eurostile Extd", "Ombrivantel Wide"},
                                         {"Eurostile", "Play"},
                                         {"Friz Quadrata TT", "Ombrivantel Hall"},
                                         {"Menlo", "DejaVu Sans Mono"}}) {
        GRef<PangoFont> const font(
            pango_context_load_font(text_context(), face(family(name), 13, 700, false).description.get()));
        // Describes the font that was actually loaded, so a substitute for a missing face shows up
        // as a wrong family.
        Owned<PangoFontDescription, pango_font_description_free> const found(pango_font_describe(font.get()));
        EXPECT_STREQ(pango_font_description_get_family(found.get()), drawn_by);
    }
}

TEST(ShapedLine, MapsBetweenBytesAndPixels)
{
    // ж takes two bytes, so the letters start at bytes 0, 1 and 3. An index past the end gives the
    // full width.
    auto const line = shape_line("aжb", mono);
    EXPECT_EQ(line->width(), 18);
    EXPECT_EQ(line->x_at(3), 12);
    EXPECT_EQ(line->x_at(99), 18);
    EXPECT_EQ(line->glyphs()[2].index, 3);
    EXPECT_EQ(line->glyphs()[2].x, 12);

    struct Case {
        float x;
        size_t nearest;
        std::optional<size_t> under;
    };
    // `index_at` picks the nearest letter boundary, `index_under` the letter that covers x. At 11
    // the boundary at 12 is nearest, which is byte 3, but the letter from 6 to 12 starts at byte
    // 1.
    for (auto const& [x, nearest, under] :
         {Case{-5, 0, 0}, {7, 1, 1}, {11, 3, 1}, {17, 4, 3}, {18, 4, {}}, {1e9, 4, {}}}) {
        EXPECT_EQ(line->index_at(x), nearest) << x;
        EXPECT_EQ(line->index_under(x), under) << x;
    }
    EXPECT_EQ(shape_line("", mono)->index_at(5), 0);
}

TEST(ShapedLine, KeepsOffsetsDespiteInvalidBytesLineFeedsAndRunsOutOfRange)
{
    // The length is explicit because the zero byte would end the string early. Seven places are
    // expected: each invalid byte, the zero and the line feed take one of their own. The first run
    // starts inside ж and ends past the text; the second ends before it begins.
    std::string const hostile("a\xff\0\n\xe2\x82ж", 8);
    auto const line = shape_line(hostile, mono, {{.begin = 7, .end = 500, .underline = true}, {.begin = 5, .end = 2}});
    EXPECT_EQ(line->height(), 20);
    EXPECT_EQ(line->x_at(6), 36);
    EXPECT_EQ(line->width(), 42);
}

TEST(ShapedLine, LineSeparatorsStartNoSecondLine)
{
    for (char const* separator : {"\r\n", "\v", "\f", "\u0085", "\u2028", "\u2029"}) {
        auto const words = std::string("a") + separator + "b";
        auto const line = shape_line(words, mono);
        EXPECT_EQ(line->height(), 20) << words;
        EXPECT_EQ(line->x_at(words.size() - 1), line->width() - 6) << words;
        TestWindow const window([&](Window&) { return div().child(in_mono(text(words).id("text")).nowrap()); });
        EXPECT_EQ(window.bounds("text").h, 20) << words;
    }
}

TEST(ShapedLine, IgnoresDirectionControlCharacters)
{
    // Each control character takes three bytes but no width. In the first case `b` starts at byte
    // 3 + 1 + 1 = 5, yet at pixel 12, as in plain a/b.
    for (auto const& [turned, index_of_end] : {std::pair{"\u202ea/b\u202c", 5},
                                               {"\u202ba/b", 5},
                                               {"a\u202d/\u202ab", 8},
                                               {"\u2067a/b\u2069", 5},
                                               {"\u2066a\u2068/b", 8}}) {
        auto const line = shape_line(turned, mono);
        EXPECT_EQ(line->width(), 18) << turned;
        EXPECT_EQ(line->x_at(static_cast<size_t>(index_of_end)), 12) << turned;
    }
}

TEST(Text, KeepsItsOrderAroundARightToLeftName)
{
    size_t const none = std::string::npos;
    // `quote` is a byte index: the name takes 6 bytes, then come a colon and a space, so the 5
    // starts at 8. `parts` lists the pieces from left to right as drawn; a quote that begins with
    // Hebrew runs from right to left.
    for (auto const& [words, quote, parts] : {std::tuple{"דנה left 5", none, std::vector{"דנה", "left", "5"}},
                                              {"דנה: 5 !", 8, {"דנה", ":", "5", "!"}},
                                              {"to דנה: שלום!", 11, {"to", "דנה", ":", "!", "שלום"}},
                                              {"שלום!", 0, {"!", "שלום"}},
                                              {"דנה, b", 0, {"b", ",", "דנה"}}}) {
        SCOPED_TRACE(words);
        TestWindow window([&](Window&) { return in_mono(text(words, {}, quote)); });
        std::vector<float> places;
        for (auto const* const part : parts)
            places.push_back(window.text_bounds(part).x);
        EXPECT_TRUE(std::ranges::is_sorted(places)) << testing::PrintToString(places);
    }
}

TEST(Text, ReportsThePointersPositionInWrappedLines)
{
    Event heard;
    TestWindow window([&](Window&) {
        return div().child(in_mono(text("first line second", {{.begin = 11, .end = 17, .cursor = Cursor::Hand}}))
                               .w(80)
                               .pad(5)
                               .cursor(Cursor::Text)
                               .on(Event::Move, [&heard](Event const& event) { heard = event; }));
    });
    // Padding leaves 70 of the 80 pixels, so `second` wraps. Ten pixels into it lies its second
    // letter, byte 12, and the nearest boundary is at 12 pixels, byte 13.
    window.move({5 + 10, 35});
    EXPECT_EQ(std::tuple(heard.text_index, heard.char_index, heard.on_text), std::tuple(13, 12, true));
    EXPECT_EQ(window.cursor(), Cursor::Hand);
    // Beyond the 36 pixels of `second` no letter is hit, so the element's own cursor applies.
    window.move({70, 35});
    EXPECT_EQ(std::tuple(heard.text_index, heard.on_text), std::tuple(17, false));
    EXPECT_EQ(window.cursor(), Cursor::Text);
    EXPECT_EQ(window.text_bounds("line"), (Rect{5 + 36, 5, 24, 20}));
}

TEST(Text, EndsInAnEllipsisBeyondItsLineLimit)
{
    std::string words;
    TestWindow window([&](Window&) { return div().child(in_mono(text(words).id("text")).w(60).ellipsis(2)); });
    // Ten letters fill a row of 60, and x 57 lies in the tenth. A block there is white; the longer
    // text would need a third row, so the ellipsis takes that place.
    constexpr Point end_of_second_line{57, 30};
    for (auto const& [content, drawn_whole] :
         {std::pair{"███ ███\n██████████", true}, {"███ ███\n██████████ █", false}}) {
        words = content;
        window.frame();
        EXPECT_EQ(window.bounds("text").h, 40) << words;
        EXPECT_EQ(window.pixel(end_of_second_line) == rgb(0xffffff), drawn_whole) << words;
    }
}

TEST(Text, StackedMarksAreClippedToTheirRow)
{
    must(load_fonts());
    std::string tower = "o";
    for (int mark = 0; mark < 30; ++mark)
        tower += "\u030a";
    TestWindow window(
        [&](Window&) {
            return div().font(family("BlizzardGlobal")).font_size(13).line_height(20).child(text(tower).top(60));
        },
        40, 80);
    auto const is_blank = [&window](Rect part) {
        // Background bytes are 0 or 255, while the soft edges of glyphs have values between.
        return std::ranges::all_of(window.pixels(part).rgba, [](uint8_t byte) { return byte == 0 || byte == 255; });
    };
    EXPECT_TRUE(is_blank({0, 0, 40, 60}));
    EXPECT_FALSE(is_blank({0, 60, 40, 20}));
}

TEST(Text, SameStringCanHaveDifferentColoursAndLaterRunsChangeOnlyWhatTheySet)
{
    constexpr Color red = rgb(0xff0000), green = rgb(0x00ff00), blue = rgb(0x0000ff);
    TestWindow window([=](Window&) {
        return in_mono(div())
            .child(text("███").color(red))
            .child(text("███").color(green))
            .child(text("███", {{.begin = 0, .end = 9, .color = blue}, {.begin = 3, .end = 6, .background = red}}));
    });
    EXPECT_EQ(window.pixel({9, 10}), red);
    EXPECT_EQ(window.pixel({9, 30}), green);
    EXPECT_EQ(window.pixel({9, 50}), blue);
    // A block takes three bytes, so the second run covers the middle one, x 6 to 12. Its red
    // background shows at the top of the row, above the glyph, which keeps the first run's blue.
    EXPECT_EQ(window.pixel({9, 40}), red);
    EXPECT_EQ(window.pixel({3, 40}), rgb(0));
}

} // namespace
} // namespace toolkit
