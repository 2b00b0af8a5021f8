#include "app/products/wc3/chat_events.h"

#include "app/products/wc3/portraits.h"
#include "app/testing/scripted_reforged.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using enum wc3::Wc3Status;

struct ReforgedEvents : testing::Test, ScriptedReforged {
    std::string roster() { return window().read("wc3-roster-list"); }
};

TEST_F(ReforgedEvents, ShowsEachKindOfActivity)
{
    std::pair<decltype(Activity::what), char const*> const cases[] = {
        {Activity::ChannelNotice{"Ilka: hi"}, "Ilka: hi"},
        {Activity::MemberJoined{"Tom#9"}, "Tom entered the channel."},
        {Activity::MemberLeft{"Na#me#12"}, "Na#me left the channel."},
        {Activity::MemberLeft{}, "A player left the channel."},
        {Activity::Notice{"Restart soon"}, "Restart soon"},
    };
    for (auto const& [activity, line] : cases) {
        hear_of(activity);
        EXPECT_EQ(lines().back(), line);
        EXPECT_TRUE(window().shows(line)) << line;
    }
    hear(ClientEvent::StatusLine{"No such hall."});
    EXPECT_EQ(lines().back(), "!  No such hall.");
    EXPECT_EQ(lines().front(), "You entered Square · 2 players");
}

TEST_F(ReforgedEvents, ActivityGoesToTheTabOfItsSlotAndOnlyChatMarksItUnread)
{
    enter_channel("Tavern", 4);
    hear_of(Activity::MemberJoined{"Tom#9", 0});
    hear_of(Activity::ChannelNotice{"here", 4});
    EXPECT_EQ(tabs(), "Square [Tavern]");
    hear_of(Activity::ChannelNotice{"there", 0});
    enter_channel("Square", 0);
    EXPECT_EQ(tabs(), "Square* [Tavern]");
    EXPECT_THAT(lines(4), ElementsAre("You entered Tavern · 0 players", "here"));

    hear_of(Activity::ChannelNotice{"nowhere", 9});
    hear_members({member("Tom#9", 9)}, 9);
    hear_of(Activity::ChannelLeft{9});
    hear_of(Activity::ChannelLeft{4});
    EXPECT_EQ(tabs(), "[Square]");
    EXPECT_TRUE(window().shows("there"));
    EXPECT_THAT(worker(game).take<SessionCommand::Leave>(), testing::IsEmpty());
}

TEST_F(ReforgedEvents, ChannelThatCannotBeLeftReturnsWithoutBeingSelected)
{
    enter_channel("Tavern", 1);
    hear_of(Activity::ChannelLeft{0});
    hear_of(Activity::ChannelEntered{"Square", 2, 0, true});
    EXPECT_EQ(tabs(), "[Tavern] Square");
    hear_of(Activity::ChannelLeft{0});
    hear_of(Activity::ChannelLeft{1});
    hear_of(Activity::ChannelEntered{"Tavern", 2, 1, true});
    EXPECT_EQ(tabs(), "[Tavern]");
}

TEST_F(ReforgedEvents, WithoutATabOnlyFailuresOpenADialog)
{
    hear_of(Activity::ChannelLeft{0});
    EXPECT_TRUE(window().shows("You are no longer in Square."));
    window().key("escape");
    window().advance(1s);
    ASSERT_TRUE(window().shows("NO HALL ENTERED"));
    hear_of(Activity::Notice{"Channel service subscribed."});
    EXPECT_FALSE(view().is_covered());
    hear(ClientEvent::StatusLine{"No such hall."});
    EXPECT_TRUE(window().shows("No such hall."));
}

TEST_F(ReforgedEvents, RosterListsAwayMembersLastAndEachAccountOnce)
{
    auto clanmate = member("bo#2", 4, Busy);
    clanmate.clan_abbreviation = "OWLS";
    hear_members(
        {member("Aki#1", 3, Away), member("Zed#5", 5), member("Zed#5", 5), clanmate, member("Al", 6, Offline)});
    EXPECT_EQ(roster(), "EVERYONE — 4 | bo | [OWLS] · Busy | Zed | Aki | Away | Al | Offline");
    window().hover("wc3-roster-list");
    window().type("wl");
    window().advance(1s);
    EXPECT_EQ(roster(), "EVERYONE — 1 | bo | [OWLS] · Busy");
}

TEST_F(ReforgedEvents, SelectionIsClearedWhenTheMemberLeavesEvenInAHiddenTab)
{
    window().click({"wc3-roster-member", ilka});
    enter_channel("Tavern", 1);
    ASSERT_EQ(state().tab_in_slot(0)->roster.selection, ilka);
    hear_members({});
    hear_members({member("Ilka#77", ilka)});
    window().click(tab(0));
    window().advance(1s);
    EXPECT_EQ(roster(), "EVERYONE — 1 | Ilka");
    EXPECT_EQ(state().tab_in_slot(0)->roster.selection, std::nullopt);
}

TEST_F(ReforgedEvents, FriendsGetPortraitsFromAnyOpenTab)
{
    hear(ClientEvent::Wc3Friends{{{"Ilka#77", ilka}, {"Tom#9", 9, true}}});
    EXPECT_EQ(window().read("wc3-social-toggle"), "1");
    enter_channel("Tavern", 1);
    hear_members({member("Ilka#77", ilka, Online, "p100"), member("Tom#10", 10, Online, "p101")});
    window().click("wc3-social-toggle");
    window().advance(1s);
    EXPECT_THAT(window().tree({"social-friend", 0}), HasSubstr("p100.png"));
    EXPECT_THAT(window().tree({"social-friend", 1}), HasSubstr("p003.png"));
}

TEST_F(ReforgedEvents, RepliesGoToTheSendersAccountAndNotToANamesake)
{
    hear(ClientEvent::Wc3Friends{{{"Abe#1111", 11}}});
    hear_of(Activity::Whisper{"Abe#2222", "psst", 22});
    window().click("wc3-social-toggle");
    window().advance(1s);
    window().click(window().text_bounds("psst").center());
    window().advance(1s);
    window().type("yes?");
    window().key("enter");
    auto const sent = worker(game).take<SessionCommand::Whisper>();
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(sent[0].target, WhisperTarget{WhisperTarget::Wc3Account{22}});

    hear_of(Activity::Whisper{"Abe#2222", "yes?", 22, true});
    EXPECT_TRUE(view().session(game).social.selected->thread.back().outgoing);
    EXPECT_EQ(lines().size(), 1);
}

TEST_F(ReforgedEvents, PublicChannelsAreSortedWithoutDuplicates)
{
    hear(ClientEvent::Wc3PublicChannels{{"Tavern", "Arena", "Tavern"}});
    EXPECT_THAT(state().public_hall_names, ElementsAre("Arena", "Tavern"));
}

TEST(ReforgedPortraits, UnknownIdsGiveTheDefaultPortrait)
{
    for (std::string const id : {"p001", "p062", "p068", "p207"})
        EXPECT_THAT(wc3_portrait_path(id), EndsWith("/portraits/" + id + ".png"));
    for (auto const* id : {"p000", "p063", "p067", "p208", "p1", "p0010", "P001", "p1/.", "../p001", ""})
        EXPECT_THAT(wc3_portrait_path(id), EndsWith("/portraits/p003.png")) << id;
}

} // namespace
} // namespace app
