/*
 * Checks the text, title and debug text of each kind of key, the way back from text to key, and
 * the refusal of malformed texts.
 */
#include "core/games/sc2/conversation_key.h"

#include <gtest/gtest.h>

namespace sc2 {
namespace {

using Key = ConversationKey;

TEST(ConversationKey, ConvertsToTextTitleAndDebugText)
{
    struct Case {
        Key key;
        char const* text;
        char const* title;
        char const* debug;
    };
    // The private name looks like a club's text and contains quotes, which shows that only the
    // first prefix is cut off.
    Case const cases[] = {
        {Key{}, "public:1028", "General", "Public(1028)"},
        {Key::Public{77}, "public:77", "Public 77", "Public(77)"},
        {Key::Private{"club:\"7\""}, "private:club:\"7\"", "club:\"7\"", R"(Private("club:\"7\""))"},
        {Key::Club{4294967295}, "club:4294967295", "Group 4294967295", "Club(4294967295)"},
        {Key::Party{}, "party", "Party", "Party"},
    };
    for (auto const& c : cases) {
        EXPECT_EQ(c.key.text(), c.text);
        EXPECT_EQ(c.key.fallback_title(), c.title);
        EXPECT_EQ(debug_fmt(c.key), c.debug);
        // This holds for the party only because its number is 0.
        EXPECT_EQ(Key::parse(c.text), c.key);
    }
}

TEST(ConversationKey, ParsesOnlyValidTexts)
{
    EXPECT_EQ(Key::parse("club:+17"), Key(Key::Club{17}));
    // 70000 doesn't fit into 16 bits, and "Party" fails because case matters.
    for (auto const* text : {"", "public:", "public:70000", "public:-1", "club:++1", "club:1 ", "private:", "Party"})
        EXPECT_EQ(Key::parse(text), std::nullopt) << text;
}

} // namespace
} // namespace sc2
