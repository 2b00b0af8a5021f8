/*
 * Sends chat events to a scripted client and checks the state that results: rosters, transcripts,
 * whispers and invitations. The fixture connects first, so a test starts with General selected on
 * slot 0, one entry in its transcript and Ilka known as handle 2. Time moves only when a test
 * advances it or meets deadlines by hand, which makes grouping and delays exact. Entry numbers in
 * the tests count from that first entry, which is 0.
 */
#include "app/products/sc2/actions/chat_events.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/invitations.h"
#include "app/products/sc2/actions/roster.h"
#include "app/products/sc2/actions/transcript.h"
#include "app/products/sc2/model/transcript_model.h"
#include "app/sessions/deadlines.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

namespace events = sc2::chat;
using testing::ElementsAre;
using testing::EndsWith;
using testing::SizeIs;
using Entry = TranscriptEntry;
using Key = ConversationKey;

struct ChatEvents : testing::Test, ScriptedClient {
    ChatEvents() { connect(); }

    /// Reports `members` as the members of General, and advances to the tick that shows them.
    void list(std::vector<events::MemberEntry> members)
    {
        // The event only queues the roster, so the members appear after the tick.
        chat(events::RosterUpdate{std::move(members), true, 0});
        advance(ControllerPump::tick_spacing);
    }

    std::vector<std::string> roster()
    {
        std::vector<std::string> names;
        // Flattens the rows for comparison: a heading becomes "#" and its count, a member the
        // displayed name.
        for (auto const& item : selected_tab().roster.rows) {
            auto const* const header = std::get_if<RosterHeading>(&item);
            names.push_back(header ? "#" + std::to_string(header->count) : std::get<ChannelMember>(item).name);
        }
        return names;
    }

    template <class Kind>
    Kind const& last_entry()
    {
        // std::get throws if the last entry is of another kind, which fails the test.
        return std::get<Kind>(selected_tab().transcript.entries.back().content);
    }

    std::string last_line() { return transcript_lines(selected_tab()).back(); }
};

events::MemberEntry away(events::MemberEntry member)
{
    member.presence = sc2::PresenceKind::Away;
    return member;
}

events::MemberEntry with_portrait(events::MemberEntry member)
{
    member.presence_detail = {1, 2};
    return member;
}

TEST_F(ChatEvents, RosterIsGroupedByRelationAndUpdatesWithFriendsAndParty)
{
    list({sample_member(1, "Mira#1234", "OWLS"), sample_member(2, "zed"), away(sample_member(3, "Abe#12")),
          sample_member(4, "Kit", "owls"), sample_member(5, "Bo"), sample_member(6, "Ilka", "VOID")});
    // Clan tags match regardless of case, so "owls" and "OWLS" share the first group. Names sort
    // without their tags, and Abe comes last because he is away.
    EXPECT_THAT(roster(), ElementsAre("#2", "<owls> Kit", "<OWLS> Mira", "#4", "Bo", "<VOID> Ilka", "zed", "Abe"));
    EXPECT_EQ(std::get<ChannelMember>(selected_tab().roster.rows[1]).relation_rank, RelationRank::Clanmate);
    EXPECT_EQ(std::get<ChannelMember>(selected_tab().roster.rows[2]).relation_rank, RelationRank::Other);

    // The friend Abe#3 is not the member Abe#12, so that member stays in the last group and now
    // shows his number. Ilka has no number in the channel and is matched with Ilka#3477.
    chat(events::FriendsSnapshot{
        {{.name = "Ilka#3477", .target = person_called("Ilka")}, {.name = "Abe#3", .target = person_called("Abe#3")}}});
    confirm_join(Key::Party{}, events::party_slot, {sample_member(2, "zed")});
    // No new roster is sent: the friends and the party alone regroup the members that are already
    // there.
    EXPECT_THAT(roster(),
                ElementsAre("#2", "<owls> Kit", "<OWLS> Mira", "#1", "zed", "#1", "<VOID> Ilka", "#2", "Bo", "Abe#12"));

    selected_tab().roster.select_at(2);
    EXPECT_EQ(selected_tab().roster.selection, 2);
    // The filter ignores case and outer spaces, and it matches clan tags. Of the ten rows, four
    // headings and six members, two remain, so eight are leaving. The selection goes too, as its
    // row number would no longer fit.
    set_roster_filter(view(), "  oWl ");
    EXPECT_THAT(roster(), ElementsAre("<owls> Kit", "<OWLS> Mira"));
    EXPECT_FALSE(selected_tab().roster.selection);
    EXPECT_THAT(selected_tab().roster.transition.value().rows.leaving, SizeIs(8));
}

TEST_F(ChatEvents, WaitingRosterIsDroppedWhenItsSlotIsReused)
{
    open_conversation(view(), Key::Private{"Den"});
    // This roster was meant for General, which still holds slot 0. Before the next tick the slot
    // goes to Den, and a roster kept waiting would put Stale into the wrong channel.
    apply_chat_event(view(), events::RosterUpdate{{sample_member(7, "Stale")}, true, 0});
    apply_chat_event(view(), events::ChannelJoined{.key = Key::Private{"Den"}, .channel_slot = 0});
    meet_deadlines(view(), view().now() + 1s);
    EXPECT_THAT(selected_tab().members, testing::IsEmpty());
    // General, the first tab, has lost its slot to Den.
    EXPECT_FALSE(sc2_ui().tabs.open[0].joined());
}

TEST_F(ChatEvents, JoinsAndLeavesAreGroupedInAQuietChannel)
{
    chat(events::MemberJoined{sample_member(3, "Abe"), 0});
    // After 80 seconds a join still goes into the same entry, while the 91 seconds further down
    // start a new one.
    advance(80s);
    chat(events::MemberJoined{sample_member(4, "Bo"), 0});
    EXPECT_THAT(last_entry<Entry::Membership>().members, SizeIs(2));

    // A toggled entry takes no more members, so Kit's join opens another one.
    toggle_membership_entry(view(), selected_tab().tab_id, 1);
    chat(events::MemberJoined{sample_member(5, "Kit"), 0});
    // The event has only a handle. Handle 99, used below, isn't in the roster either, so a general
    // wording replaces the name.
    chat(events::MemberLeft{{.member_handle = 2}, {}, 0});
    EXPECT_EQ(last_entry<Entry::Membership>().members.at(0).name, "Ilka") << "the name comes from the roster";
    advance(91s);
    chat(events::MemberLeft{{.member_handle = 99}, {}, 0});
    EXPECT_EQ(last_entry<Entry::Membership>().members.at(0).name, "A player");
    // The first entry, the joins of Abe and Bo, the join of Kit, and two separate leaves make
    // five.
    EXPECT_THAT(selected_tab().transcript.entries, SizeIs(5));
    // With membership changes hidden, only the first entry is left.
    EXPECT_THAT(visible_entries(selected_tab(), sc2_ui().relations, false), SizeIs(1));
}

TEST_F(ChatEvents, BusyChannelGetsOneDigestPerMinuteAndLateDetailsAreFilledIn)
{
    std::vector<events::MemberEntry> crowd;
    for (std::uint32_t handle = 1; handle <= 26; ++handle)
        crowd.push_back(sample_member(handle, "n" + std::to_string(handle), "OWLS"));
    // With 26 members the channel counts as busy, so changes are summed up in digests instead of
    // being listed by name.
    list(crowd);
    chat(events::MemberJoined{sample_member(50, "Early"), 0});
    // In a quiet channel 80 seconds would not split the entry; here they start a second digest, so
    // Early is counted apart from the three later changes.
    advance(80s);
    chat(events::MemberJoined{sample_member(51, "Stranger"), 0});
    chat(events::MemberJoined{sample_member(52, "Kit"), 0});
    chat(events::MemberLeft{crowd.back(), {}, 0});
    EXPECT_THAT(transcript_lines(selected_tab()), ElementsAre(testing::_, "1 joined · 0 left", "2 joined · 1 left"));

    // Kit joined without a clan tag or a portrait. The next roster supplies both for the same
    // handle, 52, and the digest that is already in the transcript must take them over.
    crowd.back() = with_portrait(sample_member(52, "Kit", "OWLS"));
    list(crowd);
    auto const& joined = last_entry<Entry::Digest>().joined;
    EXPECT_EQ(joined[1].name, "<OWLS> Kit");
    EXPECT_TRUE(joined[1].portrait);
    // Index 1 is Kit, who now counts as a clanmate; Stranger at index 0 is not related.
    EXPECT_THAT(related_members(joined, selected_tab(), sc2_ui().relations), ElementsAre(1));
}

TEST_F(ChatEvents, TrimmingKeepsEntryNumbers)
{
    for (int line = 1; line <= 2000; ++line)
        apply_chat_event(view(), events::Message{std::to_string(line), sample_member(2, "Ilka"), 0});
    // Entries 0 to 2000 make 2001, of which the newest 1501 are kept: 500 to 2000. Numbers are not
    // reassigned, so 499 is gone and entry 1200 still holds the text "1200".
    EXPECT_THAT(selected_tab().transcript.entries, SizeIs(1501));
    EXPECT_FALSE(selected_tab().transcript.entry(499));
    EXPECT_EQ(selected_tab().transcript.entry(1200)->as<Entry::Chat>()->text, "1200");
    EXPECT_EQ(selected_tab().transcript.arrival.value().entry, 2000);
    EXPECT_EQ(visible_entries(selected_tab(), sc2_ui().relations, true).front(), (ui::RowText{500, "Ilka: 500"}));
}

TEST_F(ChatEvents, PartyLineInTheSelectedTabShowsTheRightSpeaker)
{
    list({sample_member(1, "Mira", "OWLS"), with_portrait(sample_member(2, "Ilka"))});
    confirm_join(Key::Party{}, events::party_slot);
    // Handle 2 is Kit in the party but Ilka in General, where the line is shown as well. The row
    // must use the member stored with the entry and not look the handle up in the selected tab.
    chat(events::Message{"ready?", sample_member(2, "Kit", "OWLS"), events::party_slot});

    auto const row = transcript_row_model(selected_tab().transcript.entries.back(), selected_tab(), sc2_ui().relations);
    auto const& line = std::get<ui::sc2::TranscriptRowModel::Chat>(row.content);
    EXPECT_EQ(line.speaker.name, "<OWLS> Kit") << "in General, Ilka has the same handle";
    EXPECT_TRUE(line.in_party) << "even if the speaker is a clanmate";

    // The reason is left empty, as the handling of the party doesn't use it.
    chat(events::RemovedFromChannel{{}, events::party_slot});
    EXPECT_THAT(last_line(), EndsWith("You are no longer in the party."));
}

TEST_F(ChatEvents, PartyAndGroupInvitationsHaveSeparateLimitsAndTakeOneAnswer)
{
    chat(events::PartyInvitation{{}, 4});
    EXPECT_EQ(last_line(), "A player invites you to a party");
    // Numbers are given in order of arrival: the party invitation is 1 and the groups 1 to 4 are 2
    // to 5. A fourth group is one too many, so the oldest makes way, while the party invitation
    // isn't counted against the groups.
    for (std::uint32_t group = 1; group <= 4; ++group)
        chat(events::ClubInvitation{group});
    chat(events::ClubDetails{.club_id = 2, .name = "Night\nOwls"});
    ASSERT_THAT(sc2_ui().pending_invitations, SizeIs(4));
    // The line break has become a space. Index 1 is group 2, because the invitation of group 1 has
    // been displaced.
    EXPECT_EQ(sc2_ui().pending_invitations[1].target_name, "Night Owls");

    answer_invitation(view(), 1, true);
    // A second answer to the same invitation, even a different one, must not send another command.
    answer_invitation(view(), 1, false);
    auto const answers = worker().take<SessionCommand::AnswerPartyInvitation>();
    ASSERT_THAT(answers, SizeIs(1));
    EXPECT_TRUE(answers[0].accept);
    EXPECT_EQ(answers[0].slot, 4);
    EXPECT_EQ(last_line(), "You accepted A player's invitation.");

    // Number 5 is the invitation of group 4, whose own id is what the command carries.
    answer_invitation(view(), 5, false);
    EXPECT_EQ(worker().take<SessionCommand::AnswerClubInvitation>().at(0).invitation_id, 4);
    // Answered invitations stay for a moment before they are removed. Without 1 and 5, groups 2
    // and 3 remain.
    meet_deadlines(view(), view().now() + 160ms);
    EXPECT_THAT(sc2_ui().pending_invitations, SizeIs(2));
    // Number 2 belonged to the displaced group 1.
    answer_invitation(view(), 2, true);
    EXPECT_THAT(last_line(), EndsWith("That invitation is no longer open."));
}

TEST_F(ChatEvents, ALostConnectionEndsThePartyAndItsInvitations)
{
    confirm_join(Key::Party{}, events::party_slot);
    chat(events::PartyInvitation{"Brick", 4});
    report(session::ClientEvent::Failed{"the line broke"});
    // Other lines about the lost connection may stand beside these two, and the order isn't
    // checked.
    EXPECT_THAT(transcript_lines(selected_tab()),
                testing::IsSupersetOf({"Brick's invitation is no longer open.", "!  You are no longer in the party."}));
}

TEST_F(ChatEvents, FailuresAreReportedInTheTranscript)
{
    chat(events::Whisper{"Ilka", "are you there?", true});
    chat(events::WhisperFailed{"Ilka", "offline", "are you there?"});
    // The failure changes the line that was already in the thread instead of adding a second one.
    EXPECT_THAT(view().sc2_session().social.conversations.front().thread,
                ElementsAre(testing::Field(&WhisperLine::text, "Not sent: are you there?")));
    EXPECT_THAT(last_line(), EndsWith("Could not whisper Ilka: offline"));
    chat(events::WordsRefused{"A whisper was not delivered: offline"});
    EXPECT_THAT(last_line(), EndsWith("A whisper was not delivered: offline"));
    // With an empty key, the notice speaks of "a channel" instead of giving a title.
    chat(events::JoinFailed{{}, 10000});
    EXPECT_THAT(last_line(), testing::HasSubstr("Could not join a channel: "));
}

TEST_F(ChatEvents, PortraitOutsideTheAtlasesIsIgnored)
{
    EXPECT_TRUE(portrait_of(events::PortraitRef{16, 35}));
    EXPECT_FALSE(portrait_of(events::PortraitRef{17, 0}));
    EXPECT_FALSE(portrait_of(events::PortraitRef{0, 256}));
}

TEST_F(ChatEvents, RepeatedInvitationsOfAGroupShareOneCard)
{
    // The second 7 repeats an invitation that is still pending, so three events leave two cards.
    for (std::uint32_t const club_id : {7, 8, 7})
        chat(events::ClubInvitation{club_id});
    EXPECT_THAT(sc2_ui().pending_invitations, SizeIs(2));
}

} // namespace
} // namespace app
