#include "app/products/wc3/clan_hall.h"

#include "app/testing/scripted_reforged.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;
using testing::HasSubstr;
using testing::Not;
using Clan = wc3::Wc3ClanSnapshot;

Clan::Member const owls{.tag = "OWLS", .name = "Night Owls"};

struct ClanHall : testing::Test, ScriptedReforged {
    ClanHall()
    {
        window().click("wc3-clan-toggle");
        window().advance(1s);
    }

    std::string roll() { return window().read("wc3-clan-roster-scroll"); }
};

TEST_F(ClanHall, ShowsEachReportedClanState)
{
    std::pair<Clan, char const*> const cases[] = {
        {{}, "CONSULTING THE CLAN LEDGER"},
        {{.failure = "no answer"}, "Clan state unavailable: no answer"},
        {{.state = Clan::None{}}, "NO CLAN"},
        {{.failure = "no answer", .state = owls}, "Night Owls | [OWLS] | 0 members | Roster unavailable: no answer"},
        {{.members = {{"MIRA#5", 1, 3}}, .state = owls}, "MIRA | — you | Rank 3 | The hall stands empty."},
    };
    for (auto const& [clan, words] : cases) {
        hear(ClientEvent::Wc3Clan{clan});
        EXPECT_THAT(window().read("wc3-clan-modal"), HasSubstr(words));
    }
}

TEST_F(ClanHall, SortsByRankThenPresenceInTheChannelThenName)
{
    hear(ClientEvent::Wc3Clan{{.members = {{"Oak#1234", 1, 2}, {"ash", 2, 2}, {"Elm#77", 3, 1}}, .state = owls}});
    EXPECT_EQ(roll(), "1 | Elm | Chieftain | 2 | ash | Rank 2 | 2 | Oak | Rank 2");
    hear_members({member("oak", 1)});
    EXPECT_EQ(roll(), "1 | Elm | Chieftain | 2 | Oak | Rank 2 | 2 | ash | Rank 2");
}

TEST_F(ClanHall, MarksTheUserAndNotANamesake)
{
    auto const& name = view().session(ProductKind::Warcraft3).account.name.value();
    auto const namesake = name.substr(0, name.find('#')) + "#9";
    hear(ClientEvent::Wc3Clan{{.members = {{namesake, account_id + 1, 1}, {name, account_id, 2}}, .state = owls}});
    EXPECT_THAT(roll(), testing::ContainsRegex("Chieftain.*you"));
    EXPECT_THAT(roll(), Not(testing::ContainsRegex("you.*Chieftain")));
}

TEST_F(ClanHall, ScrollsThroughAllMembersAndClosesOnlyByClicksOutside)
{
    Clan clan{.state = owls};
    for (std::uint32_t number = 100; number < 700; ++number)
        clan.members.push_back({"Owl" + std::to_string(number), number, 2});
    hear(ClientEvent::Wc3Clan{clan});
    EXPECT_THAT(roll(), Not(HasSubstr("Owl699")));
    window().wheel("wc3-clan-roster-scroll", 100'000);
    window().click("wc3-clan-roster-scroll");
    window().advance(1s);
    EXPECT_THAT(roll(), HasSubstr("Owl699"));

    window().click(toolkit::Point{30, 300});
    window().advance(1s);
    EXPECT_FALSE(view().shell_overlay.present());
}

} // namespace
} // namespace app
