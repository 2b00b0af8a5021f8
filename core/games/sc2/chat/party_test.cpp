/*
 * Checks what a session reports and sends as party invitations arrive, are answered, run out or
 * get replaced. A test either lets stage() play the other side, through calls such as
 * invite_to_party and put_out, or uses tell() to hand the session records it has built itself.
 * settle() then yields the reported lines, while last() and requests() pick out events and sent
 * requests by type. Lines about the shown party start with 255, whichever channel index the party
 * has, so "255: joined party" can come from index 1, 2 or 4.
 */
#include "core/games/sc2/chat/testing/chat_fixture.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

namespace request = realm::request;
using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using enum PartyMemberStatus;

class Sc2Party : public ChatFixture {
protected:
    Sc2Party() { settle_in(); }

    // Accepts on the index of the latest invitation, because a party joined while another is shown
    // comes on a different index, such as 2 after 1. Times(1) makes a repeated join report fail
    // the test. The room is returned so that a test can later put the user out of it.
    realm::Room& join_party_of(std::string_view host)
    {
        auto& party = stage()->invite_to_party(the(host), mira());
        settle();
        must(answer_invitation(last<PartyInvitation>().channel_index, true));
        EXPECT_THAT(settle(), Contains("255: joined party").Times(1));
        return party;
    }

    // The presence id is derived from the handle, so handle 2 gets 9002 and members with different
    // handles never share an id.
    static MembershipChange member(std::uint32_t handle, std::string name, PartyMemberStatus status)
    {
        return {.member_handle = handle,
                .presence_id = 9000 + handle,
                .toon_name = {{.name = std::move(name)}},
                .party_status = status};
    }
};

TEST_F(Sc2Party, DecliningDropsTheParty)
{
    auto& party = stage()->invite_to_party(the("Brick"), mira());
    settle();
    must(answer_invitation(1, false));
    EXPECT_THAT(settle(), IsEmpty());
    EXPECT_EQ(session->member_snapshot().size(), 1);
    EXPECT_FALSE(mira_in(party));
    // A status is published only for an accepted party, so declining must leave no such request
    // behind.
    EXPECT_THAT(requests<request::PublishPartyStatus>(), IsEmpty());
}

TEST_F(Sc2Party, StatusIsPublishedOnceTheUsersMemberHandleIsKnown)
{
    // The invitation comes before the member list, so there is nothing yet to name the inviter by
    // and the text shows "?".
    tell(ChatInvite{3, 4, 1});
    tell(ChatMembership{4, true, {member(1, "Host", Online), member(2, "Other", Invited), member(3, "Mira", Invited)}});
    EXPECT_THAT(settle(), ElementsAre("invited to party 4 by ?", "255: roster of 3"));
    must(answer_invitation(4, true));
    // Accepting by itself reports no join and publishes no status. Both wait for the join record
    // below.
    EXPECT_THAT(settle(), IsEmpty());
    EXPECT_THAT(requests<request::PublishPartyStatus>(), IsEmpty());

    tell(
        ChatMembership{4, false, {{.kind = MembershipChangeKind::Status, .member_handle = 2, .party_status = Online}}});
    // This record brings member handle 3, the user's own in the list above. The published pair (4,
    // 3) is the channel index followed by that handle.
    tell(ChatJoin{.success = true, .channel_index = 4, .member_handle = 3, .channel_type = 1});
    EXPECT_THAT(settle(), ElementsAre("255: joined party", "255: roster of 3"));
    EXPECT_THAT(requests<request::PublishPartyStatus>(), ElementsAre(testing::FieldsAre(4, 3)));
}

TEST_F(Sc2Party, InviterIsLookedUpAmongFriendsAndThenInTheParty)
{
    tell(ChatMembership{4, true, {member(1, "Mira", Invited), member(2, "Host#77", Online)}});
    tell(ChatInvite{3, 4, the("Tinker").id});
    // The inviter value 1 belongs to no friend and equals no presence id in the list, which has
    // 9001 and 9002. The name still comes out as the online member's, without the "#77".
    tell(ChatInvite{3, 4, 1});
    EXPECT_THAT(settle(),
                ElementsAre("255: roster of 2", "invited to party 4 by Tinker", "invited to party 4 by Host"));
}

TEST_F(Sc2Party, SecondInvitationDoesNotChangeThePartyUntilAccepted)
{
    join_party_of("Brick");
    // With a party shown, back() is its roster. It must stay the same while the second invitation
    // waits on index 2, and change to Moth's party only after acceptance.
    auto const first_roster = session->member_snapshot().back();
    stage()->invite_to_party(the("Moth"), mira());
    EXPECT_THAT(settle(), ElementsAre("invited to party 2 by <NITE> Moth"));
    EXPECT_EQ(session->member_snapshot().back(), first_roster);

    must(answer_invitation(2, true));
    EXPECT_THAT(settle(), Contains("255: joined party"));
    EXPECT_EQ(session->member_snapshot().back().members.at(0).presence_id, the("Moth").id);
}

TEST_F(Sc2Party, EitherOfTwoInvitationsCanBeAccepted)
{
    auto const accept_and_speak = [&](std::uint8_t channel_index, std::string_view host) {
        must(answer_invitation(channel_index, true));
        EXPECT_THAT(settle(), Contains("255: joined party"));
        EXPECT_THAT(last<RosterUpdate>().members, ElementsAre(Field(&MemberEntry::presence_id, the(host).id),
                                                              Field(&MemberEntry::presence_id, mira().id)));
        EXPECT_TRUE(session->send_chat(party_slot, "hi"));
    };
    auto const invited_by = [&](std::string_view first, std::string_view second) {
        stage()->invite_to_party(the(first), mira());
        stage()->invite_to_party(the(second), mira());
        settle();
    };

    invited_by("Brick", "Moth");
    must(answer_invitation(1, false));
    accept_and_speak(2, "Moth");
    must(session->leave(party_slot));
    settle();

    // Both indexes are free again after the leave, so Sundial gets 1 and Larvae gets 2. Accepting
    // 2 and then 1 also covers moving to an older invitation while already in a party.
    invited_by("Sundial", "Larvae");
    accept_and_speak(2, "Larvae");
    accept_and_speak(1, "Sundial");
}

TEST_F(Sc2Party, AnswerToAnEndedInvitationNeverReachesAnotherParty)
{
    auto const answers = [&] { return requests<request::AnswerPartyInvitation>().size(); };
    auto const no_longer_open = "native protocol error: That invitation is no longer open.";
    // The return type is spelled out because a braced list can't be deduced, and Room& makes the
    // pair refer to the stage's own room.
    auto const invite = [&](std::string_view host) -> std::pair<realm::Room&, PartyInvitation> {
        auto& party = stage()->invite_to_party(the(host), mira());
        settle();
        return {party, last<PartyInvitation>()};
    };

    auto const [bricks, from_brick] = invite("Brick");
    stage()->put_out(mira(), bricks, 0);
    settle();
    // Being put out ended the invitation, so accepting it fails on this side and no answer is
    // sent.
    EXPECT_EQ(error_text(session->answer_invitation(1, from_brick.party, true)), no_longer_open);

    auto const [moths, from_moth] = invite("Moth");
    ASSERT_EQ(from_moth.channel_index, from_brick.channel_index);
    // Moth's invitation now occupies index 1 as well. Only the party number tells the two apart,
    // so Brick's number must be refused here although an invitation is open on that index.
    EXPECT_EQ(error_text(session->answer_invitation(1, from_brick.party, true)), no_longer_open);
    // Declining an ended invitation succeeds without sending anything, which is why the count of
    // answers is still 0.
    must(session->answer_invitation(1, from_brick.party, false));
    EXPECT_EQ(answers(), 0);
    must(session->answer_invitation(1, from_moth.party, true));
    settle();
    EXPECT_EQ(last<ChannelJoined>().key, ConversationKey(ConversationKey::Party{from_moth.party}));

    // A repeated invitation to the joined party keeps its number. Declining it afterwards must not
    // send a second answer or take the user out, so the count stays at the 1 from accepting.
    tell(ChatInvite{3, 1, the("Moth").id});
    settle();
    EXPECT_EQ(last<PartyInvitation>().party, from_moth.party);
    must(session->answer_invitation(1, from_moth.party, false));
    must(session->answer_invitation(1, from_brick.party, false));
    settle();
    EXPECT_EQ(answers(), 1);
    EXPECT_TRUE(mira_in(moths));
}

TEST_F(Sc2Party, SecondInvitationOnAnIndexIsToTheSamePartyUnlessANewMemberListFollows)
{
    stage()->invite_to_party(the("Brick"), mira());
    settle();
    auto const from_brick = last<PartyInvitation>();
    tell(ChatInvite{3, 1, the("Moth").id});
    settle();
    auto const from_moth = last<PartyInvitation>();
    must(session->answer_invitation(1, from_moth.party, true));
    settle();
    // No member list followed the second invitation, so accepting Moth's number joins the party
    // that Brick's invitation opened, under Brick's number and with its two members.
    EXPECT_EQ(last<ChannelJoined>().key, ConversationKey(ConversationKey::Party{from_brick.party}));
    EXPECT_EQ(last<RosterUpdate>().members.size(), 2);
    must(session->leave(party_slot));
    settle();

    stage()->invite_to_party(the("Brick"), mira());
    settle();
    auto const from_brick_again = last<PartyInvitation>();
    tell(ChatInvite{3, 1, the("Moth").id});
    // This full list makes the second invitation one to a new party. The earlier number then
    // fails, and the accepted party has the three members listed here.
    tell(ChatMembership{1, true, {member(1, "Moth", Online), member(2, "Mira", Invited), member(3, "Larvae", Online)}});
    settle();
    EXPECT_FALSE(session->answer_invitation(1, from_brick_again.party, true));
    must(answer_invitation(1, true));
    settle();
    EXPECT_EQ(last<ChannelJoined>().key, ConversationKey(ConversationKey::Party{last<PartyInvitation>().party}));
    EXPECT_EQ(last<RosterUpdate>().members.size(), 3);
}

TEST_F(Sc2Party, SwitchingPartiesFreesTheOldChannelIndex)
{
    join_party_of("Brick");
    join_party_of("Moth");
    must(session->leave(party_slot));
    settle();

    join_party_of("Sundial");
    // Brick had index 1 and Moth 2. Getting 1 for Sundial shows that Brick's index was given back
    // and not held after the switch.
    EXPECT_EQ(last<PartyInvitation>().channel_index, 1);
}

TEST_F(Sc2Party, ChannelCanReuseTheIndexOfAnEndedParty)
{
    auto& party = join_party_of("Brick");
    stage()->put_out(mira(), party, 0);
    EXPECT_THAT(settle(), ElementsAre("255: removed"));

    must(session->join(strategy));
    settle();
    stage()->say(the("Orbital"), room(strategy), "hi");
    // The channel takes over index 1 from the ended party. Its messages must carry 1 and not 255,
    // or they would be shown as party chat.
    EXPECT_THAT(settle(), ElementsAre("1: <MULE> Orbital: hi"));
}

TEST_F(Sc2Party, NextPartyOnTheIndexOpensOnlyAfterAcceptance)
{
    auto& party = join_party_of("Brick");
    stage()->put_out(mira(), party, 0);
    settle();

    stage()->invite_to_party(the("Moth"), mira());
    // The ended party on index 1 had already been accepted and reported. None of that may carry
    // over to Moth's invitation, which has to be accepted before a join is reported, again just
    // once.
    EXPECT_THAT(settle(), testing::Not(Contains("255: joined party")));
    ASSERT_EQ(last<PartyInvitation>().channel_index, 1);
    must(answer_invitation(1, true));
    EXPECT_THAT(settle(), Contains("255: joined party").Times(1));
    EXPECT_EQ(last<RosterUpdate>().members.size(), 2);
}

} // namespace
} // namespace sc2::chat
