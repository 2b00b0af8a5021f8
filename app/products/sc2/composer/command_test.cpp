/*
 * Checks the parsing of commands and mentions against tables of text, cursor and expected byte
 * ranges.
 */
#include "app/products/sc2/composer/command.h"

#include <gmock/gmock.h>

namespace app::composer {
namespace {

using enum ComposerTokenKind;

TEST(ComposerCommand, FindsTheTokenAtTheCursor)
{
    struct Case {
        std::string_view text;
        std::size_t cursor;
        std::optional<ComposerToken> token;
    };
    // Offsets are in bytes: U+3000 takes three, so the whisper to Kit spans 2 + 3 + 3 = 8. Cursor
    // 99 lies past the end, which doesn't matter for a command. "/w @Kit" stays a whisper even
    // with the cursor in the "@" word.
    Case const cases[] = {
        {"", 0, {}},
        {"/join", 0, {{Join, "", {0, 5}, {0, 5}}}},
        {"/JoIn  two words ", 3, {{Join, "two words", {0, 5}, {0, 17}}}},
        {"/w\u3000Kit", 99, {{Whisper, "Kit", {0, 2}, {0, 8}}}},
        {"/w @Kit", 5, {{Whisper, "@Kit", {0, 2}, {0, 7}}}},
        {"/p go", 0, {{Party, "go", {0, 2}, {0, 5}}}},
        {"/joinx", 6, {}},
        {"/pa", 3, {}},
        {" /join x", 8, {}},
        {"hi @Bo", 6, {{Mention, "Bo", {3, 4}, {3, 6}}}},
        {"hi @Bo", 3, {{Mention, "Bo", {3, 4}, {3, 6}}}},
        {"hi @Bo", 2, {}},
        {"hi @Bo ", 7, {}},
        {"hi @", 4, {{Mention, "", {3, 4}, {3, 4}}}},
        {"@a\u3000b", 4, {{Mention, "a", {0, 1}, {0, 2}}}},
        {"a@b", 3, {}},
    };
    for (auto const& [text, cursor, token] : cases)
        EXPECT_TRUE(token_at_cursor(text, cursor) == token) << '"' << text << "\" at " << cursor;
}

TEST(ComposerCommand, MentionsAreWholeWordsWithANameAfterTheAtSign)
{
    // "b@c" doesn't start with the sign and the lone "@" has no name. "@d@e" is one word, hence
    // one mention from 9 to 13.
    EXPECT_THAT(mentions("@a b@c @ @d@e"), testing::ElementsAre(ByteRange{0, 2}, ByteRange{9, 13}));
}

} // namespace
} // namespace app::composer
