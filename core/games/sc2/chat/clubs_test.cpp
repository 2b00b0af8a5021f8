#include "core/games/sc2/chat/testing/chat_fixture.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

namespace request = realm::request;
using testing::ElementsAre;
using testing::IsEmpty;

using Sc2Clubs = ChatFixture;

TEST_F(Sc2Clubs, RequestsDetailsInBatchesOfEightOneAfterAnother)
{
    settle_in();
    swallow<request::ClubInfo>();
    auto const last_asked = [&] { return requests<request::ClubInfo>().back().club_ids; };

    must(session->search_clubs("club"));
    EXPECT_THAT(settle(), ElementsAre("found 10 clubs"));
    EXPECT_THAT(last_asked(), ElementsAre(7003, 7004, 7005, 7006, 7007, 7008, 7009, 7010));

    must(session->search_clubs("cafe")); // Doesn't wait for the answer to the first request, which may be refused.
    settle();
    EXPECT_THAT(last_asked(), ElementsAre(7013));
    tell(ClubInfo{});
    EXPECT_THAT(settle(), IsEmpty());
    EXPECT_THAT(last_asked(), ElementsAre(7011, 7012));
}

TEST_F(Sc2Clubs, InvitationCanBeAnsweredOnlyOnce)
{
    settle_in();
    stage()->invite_to_club(mira(), realm::club_id::war_council);
    settle();
    must(session->answer_club_invitation(7002, false));
    EXPECT_FALSE(session->answer_club_invitation(7002, true));
    EXPECT_THAT(settle(), IsEmpty());
    EXPECT_THAT(requests<request::AnswerClubInvitation>(), ElementsAre(testing::FieldsAre(7002, false)));
}

} // namespace
} // namespace sc2::chat
