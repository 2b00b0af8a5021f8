#include "ui/products/sc2/chat_text.h"

#include "ui/products/chat_links.h"
#include "ui/products/sc2/palette.h"

#include <gtest/gtest.h>

namespace ui::sc2 {
namespace {

using Row = TranscriptRowModel;

/// The text with each link in square brackets.
std::string bracketed(std::string text, auto const& links)
{
    for (auto link = links.rbegin(); link != links.rend(); ++link)
        text.insert(link->range.end, "]").insert(link->range.start, "[");
    return text;
}

TEST(ChatLinks, WebLinksExcludeSurroundingPunctuationAndDisguisedHosts)
{
    std::pair<std::string, char const*> const cases[] = {
        {"see www.example.org.", "see [www.example.org]."},
        {"(http://a.example/x), HTTPS://B.example?!", "([http://a.example/x]), [HTTPS://B.example]?!"},
        {"https://a.example/Zerg_(race)", "[https://a.example/Zerg_(race)]"},
        {"<https://a.example>\"www.b.example\"", "<[https://a.example]>\"[www.b.example]\""},
        {"éhttp://a.example\u00a0next", "é[http://a.example]\u00a0next"},
        {"awww.example xhttp://a.example _www.b.example", nullptr},
        {"https://a.example/@mira", "[https://a.example/@mira]"},
        {"https:// http://... ftp://a.example http://[bad", nullptr},
        {"https://bank.example\u2800\u2800@evil.example/ http://bank.example:80@evil.example", nullptr},
        {"https://bank.example\u2800\u2800\u2800.evil.example https://bank.example\u202e.evil.example", nullptr},
    };
    for (auto const& [text, marked] : cases)
        EXPECT_EQ(bracketed(text, web_links(text)), marked ? marked : text);

    EXPECT_EQ(web_links("WWW.Example.org/A").at(0).url, "https://WWW.Example.org/A");
}

TEST(ChatLinks, LobbyLinksShowTheirLabelUnlessMalformed)
{
    std::pair<std::string, char const*> const cases[] = {
        {"join lobbyLink(42,Big Game); now", "join [Big Game] now"},
        {"lobbyLink(+1,a, b)lobbyLink(4294967295,c)", "[a, b][c]"},
        {"lobbyLink(x lobbyLink(7,inner)", "lobbyLink(x [inner]"},
        {"lobbyLink(1,a) lobbyLink(2,open", "[a] lobbyLink(2,open"},
        {"lobbyLink(-1,a) lobbyLink(+,a) lobbyLink(4294967296,a) lobbyLink(1,) LobbyLink(1,a) lobbyLink(1)", nullptr},
    };
    for (auto const& [message, marked] : cases) {
        auto const shown = lobby_links(message);
        EXPECT_EQ(bracketed(shown.text, shown.links), marked ? marked : message);
    }
    EXPECT_EQ(lobby_links("lobbyLink(42,x)").links.at(0).id, 42u);
}

TEST(ChatText, EveryKindOfRowHasItsWording)
{
    Sc2RosterEntry const ada{.name = "Ada"}, bo{.name = "Bo"};
    std::pair<Row, char const*> const cases[] = {
        {{.content = Row::Info{"Welcome"}}, "Welcome"},
        {{.content = Row::Joined{"General", 128}}, "You joined General · 128 online"},
        {{.content = Row::Membership{.left = true}}, "Someone left the channel"},
        {{.content = Row::Membership{{ada}}}, "Ada joined"},
        {{.content = Row::Membership{{ada, bo, bo}, true}}, "Ada and 2 others left the channel"},
        {{.content = Row::Digest{{ada, bo}, {}}}, "2 joined · 0 left"},
        {{.content = Row::Chat{ada, "lobbyLink(1,here)"}}, "Ada: here"},
        {{.content = Row::Notice{"No."}}, "!  No."},
    };
    for (auto const& [row, wording] : cases)
        EXPECT_EQ(membership_line_text(row), wording);
}

TEST(ChatText, AChatLineMarksItsSpeakerAndItsLinks)
{
    Sc2RosterEntry const speaker{.name = "Zoë", .relation_rank = RelationRank::PartyMember};
    auto const line = membership_line({.content = Row::Chat{speaker, "www.a.example lobbyLink(1,2v2)"}});
    EXPECT_EQ(line.emphasis->of(line.text), "Zoë:");
    EXPECT_EQ(line.accent_color, palette::green);
    ASSERT_EQ(line.link_ranges.size(), 2u);
    EXPECT_EQ(line.link_ranges[0].of(line.text), "2v2");
    EXPECT_EQ(line.links, (std::vector<TextLink>{{line.link_ranges[1], "https://www.a.example"}}));
}

} // namespace
} // namespace ui::sc2
