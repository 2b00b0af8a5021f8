/*
 * Drives the invitation cards through a scripted client: chat events go in, the window is read and
 * clicked, and the worker shows which commands were sent. The tests advance the time by hand, so
 * positions can be checked in the middle of a slide.
 */
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using namespace sc2::chat;
using toolkit::Id;

struct InvitationToasts : testing::Test, ScriptedClient {
    InvitationToasts()
    {
        connect();
        enter();
    }

    static Id card(std::uint64_t invitation_id) { return {"invitation-card", invitation_id}; }
};

TEST_F(InvitationToasts, ShowsTheThreeNewestGroupInvitationsWithNames)
{
    // The party invitation gets no card but uses up id 1, so groups 70 to 73 have ids 2 to 5.
    chat(PartyInvitation{"Ilka", 4});
    EXPECT_FALSE(window().has("invitation-toasts"));

    for (std::uint32_t const club_id : {70, 71, 72, 73})
        chat(ClubInvitation{.club_id = club_id});
    // The name arrives after the invitation and must still reach the card. Group 71 gets no
    // details and keeps its fallback title.
    chat(ClubDetails{.club_id = 73, .name = "The Long Way Round The Map Society"});
    window().advance(220ms);
    EXPECT_FALSE(window().has(card(2)));
    EXPECT_EQ(window().read(card(3)),
              "GROUP INVITATION | A player | invited you to join | Group 71 | DECLINE | ACCEPT");
    // Card 5 is two places below card 3: 2 * 117 = 234.
    EXPECT_EQ(window().bounds(card(5)).y - window().bounds(card(3)).y, 2 * (105 + 12));

    auto const name = window().text_bounds("The Long Way Round The Map Society");
    EXPECT_LT(name.right(), window().bounds(card(5)).right());
    EXPECT_GE(name.y, window().bounds({"invitation-decline", 5}).bottom());
}

TEST_F(InvitationToasts, CardSlidesInTakesOneAnswerAndSlidesOut)
{
    // Measured from the stack's left edge, so that it shows just the card's own slide.
    auto const offset = [this] { return window().bounds(card(1)).x - window().bounds("invitation-toasts").x; };
    chat(ClubInvitation{.club_id = 70});
    EXPECT_GT(offset(), 17);
    window().advance(220ms);
    EXPECT_EQ(offset(), 0);

    window().click({"invitation-decline", 1});
    window().advance(80ms);
    EXPECT_NEAR(offset(), 17, 1);
    // The card is still sliding out and already answered, so this click must not send a second
    // answer.
    window().click({"invitation-accept", 1});
    // Together with the first 80 ms this makes 160 ms, the full leaving_time, after which the card
    // is removed.
    window().advance(80ms);
    EXPECT_FALSE(window().has("invitation-toasts"));

    auto const answers = worker().take<SessionCommand::AnswerClubInvitation>();
    ASSERT_EQ(answers.size(), 1);
    EXPECT_EQ(answers[0].invitation_id, 70);
    EXPECT_FALSE(answers[0].accept);
}

TEST_F(InvitationToasts, ClickIsIgnoredIfACardMovedUnderTheRestingPointer)
{
    chat(ClubInvitation{.club_id = 70});
    window().advance(220ms);
    auto const place = window().middle_of({"invitation-accept", 1});
    window().move(place);
    chat(ClubInvitation{.club_id = 71});
    window().advance(220ms);
    // The new card has pushed the first one away and now lies under the pointer. The user aimed at
    // the old card, so the click must not count.
    window().click(place);
    EXPECT_TRUE(worker().take<SessionCommand::AnswerClubInvitation>().empty());
    // Moving by a single pixel is enough to make the new card clickable.
    window().move({place.x + 1, place.y});
    window().click({place.x + 1, place.y});
    EXPECT_EQ(worker().take<SessionCommand::AnswerClubInvitation>().at(0).invitation_id, 71);
}

} // namespace
} // namespace app
