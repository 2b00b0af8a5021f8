/*
 * Tests the roster through a scripted client: members are reported as service events, the mouse
 * and keyboard are simulated, and the text of the header and rows is compared. The tests advance
 * the window's time between an event and a check, because changes are shown on a later tick and
 * rows slide to their places. The fixture has already entered the chat, with Ilka and Mira in
 * General.
 */
#include "app/products/sc2/roster_view.h"

#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using namespace toolkit;
using sc2::chat::MemberEntry;
using testing::HasSubstr;
using testing::Not;

// The member is taken by value and returned, so a changed sample can be written inside a list.
MemberEntry with_presence(MemberEntry member, sc2::PresenceKind presence)
{
    member.presence = presence;
    return member;
}

class RosterView : public testing::Test {
protected:
    RosterView()
    {
        client.connect();
        client.enter();
    }

    /// Reports the user and `members` as the members of General, and advances to the tick that shows them.
    void list(std::vector<MemberEntry> members, bool complete = true)
    {
        // The user is added to each report, so list({}) leaves Mira as the only member.
        members.push_back(sample_member(ScriptedClient::own_handle, "Mira", "OWLS"));
        client.chat(sc2::chat::RosterUpdate{std::move(members), complete, 0});
        client.advance(50ms);
    }

    void list_a_crowd()
    {
        std::vector<MemberEntry> crowd;
        // Handles 100 to 899 make 800 guests, and 801 members with the user.
        for (uint32_t handle = 100; handle < 900; ++handle)
            crowd.push_back(sample_member(handle, "Guest " + std::to_string(handle)));
        list(crowd);
        window().advance(1s);
    }

    TestWindow& window() { return client.window(); }
    std::string header() { return window().read("roster-header"); }
    std::string rows() { return window().read("roster-scroll"); }

    ScriptedClient client;
};

TEST_F(RosterView, ListsMembersInSectionsWithTheirPresence)
{
    list({with_presence(sample_member(2, "Ilka", "OWLS"), sc2::PresenceKind::InGame),
          with_presence(sample_member(3, "Pim", "BATS"), sc2::PresenceKind::Away), sample_member(4, "Tobin")},
         false);
    window().advance(1s);
    // The three listed people and the user make 4. The header says "syncing" because the report
    // was marked as incomplete.
    EXPECT_EQ(header(), "General | 4 syncing");
    // Pim comes after Tobin despite the alphabet, because he is away. His clan is not the user's,
    // so he is listed under everyone.
    EXPECT_EQ(rows(), "CLAN — 2 | <OWLS> | Ilka | In Game | <OWLS> | Mira | EVERYONE — 2 | Tobin | <BATS> | Pim");
}

TEST_F(RosterView, TypingWhileHoveringFiltersUntilTheClearButtonIsClicked)
{
    // Hovering is enough to give the roster the keyboard, no click is needed.
    window().hover("roster-scroll");
    EXPECT_EQ(header(), "General | type to filter");
    window().type("ILK");
    window().advance(1s);
    // The filter ignores case, so "ILK" finds Ilka, one of two members.
    EXPECT_EQ(header(), "General |   /  ILK | 1 / 2 | ×");
    EXPECT_EQ(rows(), "Ilka");

    window().click("roster-filter-clear");
    window().advance(1s);
    EXPECT_EQ(rows(), "Ilka | Mira");
    // Once the pointer is outside, the count replaces the hint.
    window().move({300, 300});
    EXPECT_EQ(header(), "General | 2 online");
}

TEST_F(RosterView, ClickSelectsAMemberAndClickOnEmptySpaceClearsTheSelection)
{
    window().click({"roster-user", 2});
    EXPECT_EQ(client.selected_tab().roster.selection, 2u);
    window().click("roster-scroll");
    EXPECT_EQ(client.selected_tab().roster.selection, std::nullopt);
}

TEST_F(RosterView, LeavingMemberSlidesOutAndCannotBeClicked)
{
    list({sample_member(2, "Ilka"), sample_member(3, "Pim")});
    window().advance(1s);
    // Her place is noted now, because her row can no longer be found by its id once she has left.
    float const ilkas_place = window().bounds({"roster-user", 2}).y;

    list({sample_member(3, "Pim")});
    window().advance(100ms);
    EXPECT_THAT(rows(), HasSubstr("Ilka"));
    // The name is still drawn after 100 ms, but without the id that clicks go to.
    EXPECT_FALSE(window().has({"roster-user", 2}));
    // Pim is on his way up: he has not reached Ilka's old place yet, but is less than 41 below it.
    EXPECT_THAT(window().bounds({"roster-user", 3}).y - ilkas_place, testing::AllOf(testing::Gt(0), testing::Lt(41)));

    window().advance(1s);
    EXPECT_THAT(rows(), Not(HasSubstr("Ilka")));
    EXPECT_EQ(window().bounds({"roster-user", 3}).y, ilkas_place);
}

TEST_F(RosterView, ChangesWaitUntilThePointerLeavesTheRoster)
{
    window().hover({"roster-user", 2});
    // Ilka is missing from this report, but her row must stay while the pointer is over the
    // roster.
    list({});
    window().advance(2s);
    EXPECT_THAT(rows(), HasSubstr("Ilka"));
    window().move({300, 300});
    window().advance(1s);
    EXPECT_THAT(rows(), Not(HasSubstr("Ilka")));
}

TEST_F(RosterView, ClickHitsTheIntendedMemberAfterTheListChanged)
{
    list({sample_member(2, "Ilka"), sample_member(3, "Pim"), sample_member(4, "Tobin")});
    window().advance(1s);
    // The later clicks reuse this point, so they test what lies under a resting pointer.
    auto const aim = window().bounds({"roster-user", 3}).center();
    window().move(aim);
    // Tobin becomes a friend, which calls for a new section above Pim and would push his row away
    // from the pointer.
    client.chat(sc2::chat::FriendsSnapshot{{{.name = "Tobin", .target = person_called("Tobin")}}});
    window().click(aim);
    EXPECT_EQ(client.selected_tab().roster.selection, 3u) << "a heading was added";

    // Abe replaces Ilka, so there are still four members although the list is different.
    list({sample_member(1, "Abe"), sample_member(3, "Pim"), sample_member(4, "Tobin")});
    window().advance(11s);
    // Pim is still selected from the first click. Without the reset, the next check would pass
    // even if the click missed.
    client.selected_tab().roster.selection.reset();
    window().click(aim);
    EXPECT_EQ(client.selected_tab().roster.selection, 3u) << "one member joined and one left";

    window().move({300, 300});
    EXPECT_EQ(rows(), "FRIENDS — 1 | Tobin | EVERYONE — 3 | Abe | <OWLS> | Mira | Pim");
}

TEST_F(RosterView, BuildsOnlyVisibleRowsEvenDuringATransition)
{
    list_a_crowd();
    window().hover("roster-scroll");
    window().key("end");
    // Guest 800 is 99 rows above the last one, far outside the visible part, so his row must not
    // be built.
    EXPECT_THAT(rows(), testing::AllOf(HasSubstr("Guest 899"), Not(HasSubstr("Guest 800"))));

    // The filter keeps the 800 guests and removes Mira, which starts a transition in a long list.
    window().type("guest");
    // This makes sure that the check below really happens during a transition.
    ASSERT_TRUE(client.selected_tab().roster.transition);
    window().advance(100ms);
    EXPECT_THAT(rows(), testing::AllOf(HasSubstr("Guest 899"), Not(HasSubstr("Guest 800"))));
}

} // namespace
} // namespace app
