/*
 * Checks the transcript as the user sees it, through a scripted client with a test window. The
 * fixture connects and enters, which leaves General selected with an entry for the user's own
 * joining. Tests then receive messages or append entries, and compare texts, pixels, selections
 * and the clipboard. In the expected strings, " | " separates the texts of neighbouring elements.
 * Time passes only as far as a test advances the window, so animations have to be waited for
 * explicitly.
 */
#include "app/products/sc2/transcript_view.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using namespace toolkit;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

ChannelMember someone(std::string name, std::uint32_t id = 9)
{
    return member_from_entry(sample_member(id, std::move(name)), {});
}

class TranscriptView : public testing::Test {
protected:
    TranscriptView()
    {
        client.connect();
        client.enter();
        client.view().settings.show_chat_timestamps = false;
    }

    void receive(std::string text, uint32_t handle = 2, std::string name = "Ilka", uint8_t slot = 0)
    {
        // By default the line comes from Ilka in slot 0, which is General.
        client.chat(sc2::chat::Message{std::move(text), sample_member(handle, std::move(name)), slot});
    }

    /// Adds an entry to the selected tab, and returns its number.
    EntryNumber add(TranscriptEntry::Content content)
    {
        auto const number = client.selected_tab().transcript.append({"9:41 PM", std::move(content)});
        // Appending changes only the data. The frame draws the entry, so that the test can read it
        // at once.
        window().frame();
        return number;
    }

    TestWindow& window() { return client.window(); }
    std::string transcript() { return window().read("chat-transcript-scroll"); }

    ScriptedClient client;
};

TEST_F(TranscriptView, SettingsHideTimestampsAndJoinLeaveEntries)
{
    add(TranscriptEntry::Chat{someone("Ilka"), "hello"});
    add(TranscriptEntry::Membership{.members = {someone("Pim")}, .left = true});
    add(TranscriptEntry::Notice{"Not so fast."});
    EXPECT_EQ(transcript(),
              "You joined | General | · 2 online | Ilka: hello | Pim | left the channel | !  Not so fast.");

    client.view().settings.show_chat_timestamps = true;
    client.view().settings.show_join_leave_notifications = false;
    window().frame();
    EXPECT_THAT(transcript(), EndsWith("[9:41 PM] | Ilka: hello | [9:41 PM] | !  Not so fast."));
    EXPECT_EQ(window().read({"transcript-text", 3}), "!  Not so fast.") << "hidden entries keep their numbers";
}

TEST_F(TranscriptView, ANewLineFadesIn)
{
    receive("hello");
    // Number 0 is the entry for joining General, so the first message received is 1.
    auto const words = window().bounds({"transcript-text", 1});
    auto const portrait_after = [&](Duration wait) {
        window().advance(wait);
        // The point lies 14 to the left of the words, on the speaker's portrait.
        return window().pixel({words.x - 14, words.center().y});
    };
    // Each call moves the clock on, so the order counts: the samples are taken at the start, after
    // half of the fade and at its end. The variables of one declaration are initialized from left
    // to right.
    auto const faint = portrait_after(0ms), half = portrait_after(Arrival::length / 2);
    auto const whole = portrait_after(Arrival::length / 2);
    EXPECT_NE(faint, half);
    EXPECT_NE(half, whole);
    // A second later the pixel is unchanged, which shows that the fade had ended.
    EXPECT_EQ(portrait_after(1s), whole);
}

TEST_F(TranscriptView, ConsecutivePartyLinesOfOneSpeakerShareALabel)
{
    constexpr auto party = sc2::chat::party_slot;
    client.confirm_join(ConversationKey::Party{}, party, {sample_member(2, "Ilka"), sample_member(3, "Pim")});
    receive("public");
    receive("one", 2, "Ilka", party);
    receive("two", 2, "Ilka", party);
    receive("three", 3, "Pim", party);
    // Handle 3 is Pim's in the party, but this line is from slot 0 and has to appear under its own
    // name. Being public, it also ends the party's run, so "four" gets a new label.
    receive("public too", 3, "Stranger");
    receive("four", 3, "Pim", party);
    EXPECT_THAT(transcript(), EndsWith("online | Ilka: public | PARTY | Ilka: one | Ilka: two | PARTY | Pim: three | "
                                       "Stranger: public too | PARTY | Pim: four"));
}

TEST_F(TranscriptView, DigestShowsFriendsSeparatelyAndClicksSelectTheRightPerson)
{
    client.chat(sc2::chat::FriendsSnapshot{{{.name = "Wren", .target = person_called("Wren")}}});
    auto const digest =
        add(TranscriptEntry::Digest{.joined = {someone("Ada", 11), someone("Wren", 12), someone("Bo", 13)}});
    // Wren is a friend and has a separate row, so the digest counts 2 of the 3 people.
    EXPECT_THAT(transcript(), EndsWith("Wren | joined | 2 joined | · | 0 left | SHOW"));
    window().click_text("Wren");
    // Wren is the first person in her own row but the second in the entry. Confusing the two would
    // select Ada, 11.
    EXPECT_EQ(client.selected_tab().roster.selection, 12u);

    window().click_text("SHOW");
    window().advance(DigestToggle::length);
    EXPECT_THAT(window().read({"transcript-digest", digest}), EndsWith("HIDE | Ada | Bo"));
    // Bo is second among the people drawn in the digest and third in the entry, so this click
    // needs the mapping of positions.
    window().click_text("Bo");
    EXPECT_EQ(client.selected_tab().roster.selection, 13u);

    window().click_text("HIDE");
    window().advance(DigestToggle::length);
    EXPECT_THAT(transcript(), EndsWith("SHOW"));
}

TEST_F(TranscriptView, JoinedMembersExpandIntoChipsWithTooltips)
{
    add(TranscriptEntry::Membership{.members = {someone("Ada", 11), someone("Bo", 13)}});
    window().click_text("SHOW");
    window().move(window().text_bounds("Bo").center());
    // Gives the tooltip time to appear while the pointer rests on the name.
    window().advance(1s);
    EXPECT_THAT(window().read(), HasSubstr("Bo | Available | CHANNEL | General"));
}

TEST_F(TranscriptView, PartyInvitationIsAnsweredInTheTranscript)
{
    client.chat(sc2::chat::PartyInvitation{"Ilka", 4, 7});
    EXPECT_THAT(transcript(), EndsWith("Ilka | invites you to a party | ACCEPT | DECLINE"));
    window().click_text("ACCEPT");
    // The card turns into a line of text at once, before any reply to the command has arrived.
    EXPECT_THAT(transcript(), EndsWith("You accepted Ilka's invitation."));
    EXPECT_EQ(client.worker().take<SessionCommand::AnswerPartyInvitation>().at(0).party, 7u);
    // Joining under the same party number, 7, connects the new conversation with Ilka's
    // invitation, so the entry can name her.
    client.confirm_join(ConversationKey::Party{7}, sc2::chat::party_slot);
    window().frame();
    EXPECT_THAT(transcript(), testing::HasSubstr("You joined Ilka's party."));
}

TEST_F(TranscriptView, LinksOpenAndASelectionSurvivesTrimming)
{
    auto& channel = client.selected_tab();
    // The two messages received below bring the transcript to 2000 entries. One more then makes
    // old entries drop out while the selection exists, which the assertion on `dropped` confirms.
    while (channel.transcript.entries.size() < 1998)
        channel.transcript.append({"", TranscriptEntry::Info{"filler"}});
    receive("see www.example.org for more");
    receive("thank you", 3, "Pim");
    window().click_text("example");
    EXPECT_THAT(client.desktop().opened_addresses, testing::ElementsAre("https://www.example.org/"));

    auto const from = window().text_bounds("for more"), to = window().text_bounds(" you");
    // The drag runs from the start of "for more" to the end of "thank" in the next line. The copy
    // therefore includes a line break and the label "Pim: " between the two.
    window().drag({from.x + 1, from.center().y}, {to.x, to.center().y});
    receive("one too many");
    ASSERT_GT(channel.transcript.dropped, 0u);
    window().key("ctrl-c");
    EXPECT_EQ(client.desktop().clipboard, "for more\nPim: thank");
}

TEST_F(TranscriptView, CopiesALineOfAFriendsNamesakeAsShown)
{
    client.chat(sc2::chat::FriendsSnapshot{{{.name = "Wren", .target = person_called("Wren")}}});
    receive("meet me at the docks", 9, "Wren#77");
    EXPECT_THAT(transcript(), EndsWith("Wren#77: meet me at the docks"));
    auto const words = window().text_bounds("meet me");
    window().drag({words.x + 1, words.center().y}, {words.right(), words.center().y});
    window().key("ctrl-c");
    // The label with the name lies outside the drag, so the words alone are copied.
    EXPECT_EQ(client.desktop().clipboard, "meet me");
}

TEST_F(TranscriptView, ScrollsToNewLinesOnlyAtTheEndOrAfterSending)
{
    // Adds more lines than fit, so that the transcript can be scrolled at all.
    for (int line = 0; line < 100; ++line)
        add(TranscriptEntry::Info{"old " + std::to_string(line)});
    receive("seen");
    EXPECT_THAT(transcript(), EndsWith("Ilka: seen"));

    window().wheel("chat-transcript-scroll", -300);
    auto const reading = window().text_bounds("old 80");
    receive("unseen");
    // Equal bounds mean that the new line did not move what the user was reading.
    EXPECT_EQ(window().text_bounds("old 80"), reading);
    EXPECT_THAT(transcript(), Not(HasSubstr("unseen")));

    // The user is still scrolled up here. Sending is what brings the view to the end when the
    // user's own line, from handle 1, comes back.
    client.say("mine");
    receive("mine", 1, "Mira");
    EXPECT_THAT(transcript(), EndsWith("Mira: mine"));
}

TEST_F(TranscriptView, ShowsNewLinesAfterADragThatWasReleasedOverAnotherTab)
{
    receive("hello");
    auto const place = window().text_bounds("hello").center();
    window().press(place);
    // The tab changes while the button is down, so the press belongs to General and the release
    // happens over Den.
    open_conversation(client.view(), ConversationKey::Private{"Den"});
    window().advance(1s); // The old tab is gone only after an animation.
    window().release(place);
    select_tab(client.view(), 0);
    receive("anybody here?");
    // Holds only if the unfinished drag has not kept General's transcript from following new
    // lines.
    EXPECT_TRUE(window().shows("anybody here?"));
}

} // namespace
} // namespace app
