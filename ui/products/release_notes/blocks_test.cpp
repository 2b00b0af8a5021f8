/*
 * Checks the conversion of release notes by writing the resulting blocks as one line of text and
 * comparing it with the expected line. `described` writes that line with the help of `kind_of`, so
 * an expectation shows kinds, text and styled ranges together. The later tests feed in extreme
 * input and check the number of blocks or runs, or the amount of text, instead.
 */
#include "ui/products/release_notes/blocks.h"

#include "system/overloaded.h"
#include "system/strings.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

namespace ui::release_notes {
namespace {

std::string kind_of(NoteBlock const& block)
{
    auto const quoted = [](int depth) { return std::string(depth, '>'); };
    // Every alternative must return a `std::string`, as `std::visit` needs one common type. There
    // is no catch-all, so a new kind of block does not compile until it is handled here.
    return std::visit(Overloaded{
                          [](NoteBlock::Heading it) { return fmt::format("h{}", it.level); },
                          [=](NoteBlock::Paragraph it) { return quoted(it.quote_depth) + "p"; },
                          [=](NoteBlock::ListItem const& it) {
                              return fmt::format("{}item{}({})", quoted(it.quote_depth), it.depth, it.marker);
                          },
                          [=](NoteBlock::CodeBlock it) { return quoted(it.quote_depth) + "code"; },
                          [](NoteBlock::TableRow it) { return std::string(it.header ? "head" : "row"); },
                          [](NoteBlock::Rule) { return std::string("rule"); },
                      },
                      block.kind);
}

/// Each block as `kind[text]`, followed by its runs as `style<the text they cover>`.
std::string described(std::vector<NoteBlock> const& blocks)
{
    // Indexed by the value of `InlineStyle`, so the order must match the enum. The colon belongs
    // to the link's name because its address follows.
    constexpr char const* style_names[] = {"em", "strong", "strike", "code", "link:"};
    std::vector<std::string> words;
    for (auto const& block : blocks) {
        words.push_back(fmt::format("{}[{}]", kind_of(block), block.text));
        for (auto const& run : block.runs)
            words.push_back(fmt::format("{}{}<{}>", style_names[static_cast<int>(run.style)], run.url,
                                        block.text.substr(run.start, run.end - run.start)));
    }
    return strings::join(words, " ");
}

TEST(NoteBlocks, FormatNameSelectsTheConversion)
{
    constexpr auto source = "# <i>New</i>";
    // The source has a Markdown heading and an HTML tag, so each of the three conversions leaves a
    // different result. "XHTML" matches because only a part of the name has to fit.
    std::pair<char const*, char const*> const cases[] = {
        {"text/MarkDown", "h1[New]"},      {"html or markdown", "h1[New]"}, {"XHTML", "p[# New]"},
        {"plain-text", "p[# <i>New</i>]"}, {"", "p[# <i>New</i>]"},
    };
    for (auto const& [format, blocks] : cases) {
        EXPECT_EQ(described(markdown_blocks(source, format)), blocks) << format;
        EXPECT_EQ(described(markdown_blocks("", format)), "") << format;
        EXPECT_EQ(described(markdown_blocks(" \n\n\t\u2003", format)), "") << format;
    }
}

TEST(NoteBlocks, PlainTextAndHtmlAreSplitAtEmptyLines)
{
    // Five newlines in a row make two separators and an empty stretch between them, which is
    // dropped; the fifth is trimmed from "three".
    EXPECT_EQ(described(plain_paragraphs(" one\ntwo \n\n\n\n\nthree\r\n\r\nfour")), "p[one\ntwo] p[three\r\n\r\nfour]");
    EXPECT_EQ(described(markdown_blocks("<p>a &amp; b > c</p>\n\n<p>d<br e", "html")), "p[a &amp; b  c] p[d]");
}

TEST(NoteBlocks, MarkdownBecomesAFlatListOfBlocks)
{
    // The last block of each list or quote case shows what state is left behind. In "3. a\n7. b"
    // only the first number counts, and the second item becomes 4. An item's second paragraph has
    // an empty marker, while text after a nested list is a plain paragraph, since leaving the
    // inner item clears the remembered one. The empty link `[](u)` leaves no run, and a blank code
    // block leaves no block.
    std::pair<char const*, char const*> const cases[] = {
        {"# Title\nsoft\nbreak  \nhard", "h1[Title] p[soft break\nhard]"},
        {"#### \"Deep\" -- one", "h4[\"Deep\" -- one]"},
        {"a **bold** word", "p[a bold word] strong<bold>"},
        {"***both***", "p[both] em<both> strong<both>"},
        {"*a **b** c* [*d*]() [](u)", "p[a b c d ] em<a b c> strong<b> link:<d> em<d>"},
        {"~one~ ~~two~~", "p[one two] strike<one> strike<two>"},
        {"[`x`](u) ![alt](v \"title\")", "p[x alt] link:u<x> code<x> link:v<alt>"},
        {"- a\n  - b\n- c", "item0(•)[a] item1(•)[b] item0(•)[c]"},
        {"3. a\n7. b", "item0(3.)[a] item0(4.)[b]"},
        {"- a\n\n  b", "item0(•)[a] item0()[b]"},
        {"- [ ] open\n- [x] done", "item0(☐)[open] item0(☑)[done]"},
        {"- a\n  - b\n\n  c", "item0(•)[a] item1(•)[b] p[c]"},
        {"> a\n>> b\n>\n>     c\n> - d\n\ne", ">p[a] >>p[b] >code[c\n] >item0(•)[d] p[e]"},
        {"```sh\nrun\n```\n```\n\n\n```", "code[run\n]"},
        {"a\n\n---\n\nb", "p[a] rule[] p[b]"},
        {"|a|b|\n|-|--|\n|c|*d*|\n|||", "head[a    |    b] row[c    |    d] em<d> row[    |    ]"},
        {"a <kbd> b", "p[a  b]"},
        {"<div\n class=\"secret\">a</div>\n\nb", "p[a\nb]"},
        {"broken \xff byte", "p[broken \ufffd byte]"},
    };
    for (auto const& [source, blocks] : cases)
        EXPECT_EQ(described(markdown_blocks(source, "markdown")), blocks) << source;
}

TEST(NoteBlocks, DeeplyNestedQuotesDoNotOverflowTheStack)
{
    // The quotes hold a single paragraph, and a quote itself adds no block, so one block remains.
    auto const blocks = markdown_blocks(std::string(50'000, '>') + " a", "markdown");
    ASSERT_EQ(blocks.size(), 1);
    EXPECT_EQ(blocks[0].text, "a");
}

TEST(NoteBlocks, WideTablesAreNotPaddedWithEmptyCells)
{
    std::string head, rule, rows;
    // The head has 300 bars and the text 303 lines, a product of 90,900 and thus above the limit
    // of 20,000 in `tables_stay_small`. As a table, the 300 short rows would be filled up to 300
    // cells each, and the separators alone would far exceed the source.
    for (int count = 0; count < 300; ++count) {
        head += "a|";
        rule += "-|";
        rows += "b\n";
    }
    auto const text = head + "\n" + rule + "\n" + rows;
    std::size_t shown = 0;
    for (auto const& block : markdown_blocks(text, "markdown"))
        shown += block.text.size();
    EXPECT_LE(shown, text.size());
}

TEST(NoteBlocks, NestedOrMultilineStylesYieldOneRunEach)
{
    constexpr int depth = 1000;
    std::string nested, long_link = "[";
    for (int level = 0; level < depth; ++level) {
        // Each level wraps the previous text in the same two styles, so only the outermost
        // emphasis and strong text get runs.
        nested = "*a **b " + nested + " c** d*";
        // Each line break in the label arrives as a separate piece of text, yet all of them must
        // stay within the one run of the link.
        long_link += "a\n";
    }
    EXPECT_EQ(markdown_blocks(nested, "markdown").at(0).runs.size(), 2);
    EXPECT_EQ(markdown_blocks(long_link + "](address)", "markdown").at(0).runs.size(), 1);
}

} // namespace
} // namespace ui::release_notes
