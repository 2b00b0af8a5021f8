/*
 * Tests case mapping, trimming, boundaries and offset conversion on texts whose characters differ
 * in byte length, then feeds random bytes to check that invalid UTF-8 is handled. The last test
 * covers number and quoting functions for ASCII texts.
 */
#include "system/unicode.h"

#include "system/strings.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

namespace unicode {
namespace {

using Offsets = std::vector<std::size_t>;

TEST(Unicode, UsesFullCaseMapping)
{
    EXPECT_EQ(to_upper("straße"), "STRASSE");
    // A sigma at the end of a word takes its final form, and the dotted capital İ becomes two
    // characters.
    EXPECT_EQ(to_lower("ΟΔΟΣ İ"), "οδος i\u0307");
}

TEST(Unicode, TrimsAndSplitsAtUnicodeWhiteSpace)
{
    EXPECT_EQ(trim("\u3000\u00a0 a b\u2003\n"), "a b");
    EXPECT_EQ(trim("\u200b"), "\u200b") << "a zero-width space isn't white space";
    EXPECT_EQ(split_white_space(" é\u3000\tb "), (std::vector<std::string_view>{"é", "b"}));
}

TEST(Unicode, FindsGraphemesWordsAndUtf16Offsets)
{
    // The accented e takes 1 + 2 bytes. The woman, the joiner and the rocket take 4 + 3 + 4 and
    // form one grapheme, which ends at 14.
    EXPECT_EQ(grapheme_boundaries("e\u0301👩\u200d🚀x"), (Offsets{0, 3, 14, 15}));
    EXPECT_EQ(grapheme_boundaries(""), Offsets{0});
    EXPECT_EQ(word_segments("it's, é"),
              (std::vector<Segment>{{0, 4, true}, {4, 5, false}, {5, 6, false}, {6, 8, true}}));
    EXPECT_EQ(utf16_offset("é🚀x", 6), 3u);
    EXPECT_EQ(byte_offset("é🚀x", 3), 6u);
    EXPECT_EQ(floor_boundary("é🚀x", 5), 2u);
    EXPECT_EQ(first_characters("é🚀x", 2), "é🚀");
}

TEST(Unicode, AcceptsInvalidUtf8)
{
    // A truncated sequence becomes one replacement character, but an encoded surrogate becomes
    // three, one for each byte.
    EXPECT_EQ(repaired("a\xf0\x9f\x9a!\xed\xa0\x80"), "a\uFFFD!\uFFFD\uFFFD\uFFFD");
    SeededRandom random;
    for (int round = 0; round < 500; ++round) {
        auto const bytes = random.noise(12);
        auto const text = as_text(bytes);
        ASSERT_TRUE(is_valid(repaired(text)));
        // Repair must replace exactly what reading treats as one character, or the counts would
        // differ.
        ASSERT_EQ(character_count(text), character_count(repaired(text)));
        ASSERT_EQ(grapheme_boundaries(text).back(), text.size());
        ASSERT_LE(trim(text).size(), text.size());
    }
}

TEST(Strings, FormatsFloatsBrieflyAndEscapesQuotedText)
{
    EXPECT_EQ(strings::float_text(0.1f), "0.1");
    EXPECT_EQ(strings::float_text(1e21), "1000000000000000000000");
    // The length is "0." and 324 decimal places.
    EXPECT_EQ(strings::float_text(5e-324).size(), 326u);
    EXPECT_EQ(strings::quoted("a\"\\\n\x1b é"), R"("a\"\\\n\u{1b} é")");
}

} // namespace
} // namespace unicode
