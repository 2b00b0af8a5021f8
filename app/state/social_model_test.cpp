/*
 * Tests whispers from the input down to the commands that reach a scripted session, and back from
 * the session's reports to the threads. The fixture connects a scripted client and works on the
 * model of its StarCraft II session, so friends lists arrive as chat events, while most whispers
 * are recorded directly. The cases cover unread counts, shown names, merging, refused whispers and
 * drafts.
 */
#include "app/state/social_model.h"

#include "app/social/whispers.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

struct Whispers : testing::Test, ScriptedClient {
    Whispers() { connect(); }

    void open(Addressee const& peer) { social.open_conversation(peer, window().window(), view().now()); }

    // Submits the text as the Enter key would and returns the whisper commands that this gave the
    // worker. The result is empty if nothing was sent.
    std::vector<SessionCommand::Whisper> send(std::string_view text)
    {
        social.whisper_input->set_text(text);
        submit_whisper(view(), {.key = "enter", .window = &window().window()});
        return worker().take<SessionCommand::Whisper>();
    }

    SocialModel& social = view().sc2_session().social;
};

TEST_F(Whispers, AreUnreadUntilTheirConversationIsOpened)
{
    social.record_whisper({"Name#1234"}, "one", false, "");
    social.record_whisper({"Name#1234"}, "two", false, "");
    auto const& conversation = social.conversation_with({"Name#1234"});
    // The id decides here: "Name" alone would be a different typed target and open a second
    // conversation. Being outgoing, the line adds nothing to `unread`.
    social.record_whisper({"Name"}, "mine", true, "", conversation.id);
    EXPECT_THAT(conversation.thread, SizeIs(3));
    EXPECT_EQ(conversation.unread, 2);

    open({"Name#1234"});
    // With the three lines above this makes 501, one more than a thread holds, so "one" drops out
    // and "two" is now the oldest.
    for (int line = 0; line < 498; ++line)
        social.record_whisper({"Name#1234"}, "more", false, "");
    EXPECT_EQ(social.unread_total(), 0);
    EXPECT_EQ(conversation.thread.front().text, "two");
}

TEST_F(Whispers, GoToThePersonWhoWasAddressed)
{
    chat(sc2::chat::FriendsSnapshot{
        {{.name = "Kit#1", .target = person_called("Kit#1")}, {.name = "Kit#2", .target = person_called("Kit#2")}}});
    for (Addressee const& addressed :
         {Addressee{"Kit#2", person_called("Kit#2")}, Addressee{"Kit#1", person_called("Kit#1")},
          Addressee{"Kit#3", person_called("Kit#3")}, Addressee{"Nobody"}}) {
        SCOPED_TRACE(addressed.name);
        open(addressed);
        auto const sent = send("  hello ");
        ASSERT_THAT(sent, SizeIs(1));
        EXPECT_EQ(sent[0].peer, addressed.name);
        EXPECT_EQ(sent[0].text, "hello");
        EXPECT_TRUE(sent[0].target == addressed.target);
        EXPECT_EQ(sent[0].conversation, social.selected->id);
        EXPECT_EQ(social.whisper_input->text(), "");
    }
}

TEST_F(Whispers, NamesakesShowTheirNumbersExceptTheOnlyFriendAmongThem)
{
    chat(sc2::chat::FriendsSnapshot{{{.name = "Kit#1", .target = person_called("Kit#1")},
                                     {.name = "Kit#2", .target = person_called("Kit#2")},
                                     {.name = "Bo#3", .target = person_called("Bo#3")}}});
    for (auto const* const stranger : {"Bo#4", "Kit#5", "Abe#6"})
        social.record_whisper({stranger, person_called(stranger)}, "hi", false, "");
    // Both friends called Kit need their numbers. The friend Bo keeps the short name because
    // "Bo#4" differs from "Bo", while the stranger gives way and shows the number. Abe has no
    // namesake.
    std::pair<char const*, char const*> const shown[] = {{"Kit#1", "Kit#1"}, {"Kit#2", "Kit#2"}, {"Bo#3", "Bo"},
                                                         {"Bo#4", "Bo#4"},   {"Kit#5", "Kit#5"}, {"Abe#6", "Abe"}};
    for (auto const& [person, name] : shown)
        EXPECT_EQ(social.entry_of({person, person_called(person)}).name, name) << person;
}

TEST_F(Whispers, ConversationContinuesWhenAStrangerBecomesAFriend)
{
    WhisperTarget const account{WhisperTarget::AccountId{7}};
    social.record_whisper({"Kit#5", person_called("Kit#5")}, "hi", false, "");
    // The friend's character is the stranger from the first whisper, so the existing conversation
    // takes on the account as its target and the next whisper continues it.
    chat(sc2::chat::FriendsSnapshot{{{.name = "Kit#1234", .target = account, .toon_name = {{.name = "Kit#5"}}}}});
    social.record_whisper({"Kit#1234", account}, "friends!", false, "");
    ASSERT_THAT(social.listed_conversations(), SizeIs(1));
    EXPECT_THAT(social.listed_conversations()[0]->thread, SizeIs(2));
    EXPECT_THAT(social.friends_without_thread(), IsEmpty());
}

TEST_F(Whispers, ConversationsWithAFriendAreMergedWhenTheFriendsListArrives)
{
    Addressee const peer{"Kit#1234", {WhisperTarget::AccountId{7}}}, stranger{"Kit#5", person_called("Kit#5")};
    sc2::chat::FriendsSnapshot const friends{
        {{.name = peer.name, .target = peer.target, .toon_name = {{.name = stranger.name}}}}};
    enum Open { None, First, Second };
    // The merge has to work whether neither conversation is selected, or the friend's, or the one
    // with the character.
    for (auto const still_open : {None, First, Second}) {
        SCOPED_TRACE(still_open);
        social.clear();
        chat(friends);
        open(peer);
        social.record_whisper(peer, "one", true, "");
        social.whisper_input->set_text("half a thought");

        // After the new sign-in the friends list is missing until `chat` below, so the character's
        // whisper starts a second conversation.
        connect();
        social.record_whisper(stranger, "two", false, "");
        social.record_whisper(peer, "three", true, "");
        auto const second = social.conversation_with(stranger).id;
        open(stranger);
        social.whisper_input->set_text("and another");
        if (still_open == First)
            open(peer);
        if (still_open == None)
            social.reset_conversation();
        // Unread unless the stranger's conversation is selected. With `First` it counts there
        // until the merge, which then clears the count because the merged conversation is on
        // screen.
        social.record_whisper(stranger, "four", false, "");
        chat(friends);

        ASSERT_THAT(social.conversations, SizeIs(1));
        auto const& conversation = social.conversations.front();
        EXPECT_THAT(conversation.thread,
                    ElementsAre(Field(&WhisperLine::text, "one"), Field(&WhisperLine::text, "two"),
                                Field(&WhisperLine::text, "three"), Field(&WhisperLine::text, "four")));
        EXPECT_EQ(conversation.unread, still_open == None);
        // The friend's conversation comes first in the list and is merged into the stranger's once
        // that gets the same target. With `First`, the selection therefore has to move to the
        // survivor.
        EXPECT_EQ(social.selected, still_open == None ? nullptr : &conversation);

        social.reset_conversation();
        // "Kit" alone matches neither target, so without the id this would create another
        // conversation.
        social.report_undelivered(second, {"Kit"}, "refused", "");
        open(peer);
        EXPECT_THAT(social.whisper_input->text(), AllOf(HasSubstr("half a thought"), HasSubstr("and another")));
        EXPECT_THAT(social.conversations, SizeIs(1));
    }
}

TEST_F(Whispers, TextThatCannotBeSentStaysInTheInput)
{
    open({"Kit"});
    EXPECT_THAT(send("   "), IsEmpty());
    social.record_whisper({"Kit"}, "hello", true, ""); // An earlier whisper with the same text.
    worker().end();
    send("hello");
    EXPECT_EQ(social.whisper_input->text(), "hello");
    EXPECT_THAT(social.selected->thread,
                ElementsAre(Field(&WhisperLine::text, "hello"), Field(&WhisperLine::text, "Not sent: hello")));
}

TEST_F(Whispers, RefusedWhisperIsShownOnceAndRemovesNoOther)
{
    open({"Ilka"});
    // This "gg" waits in Ilka's conversation and must not affect how a refusal to Kit is counted.
    send("gg"); // Neither listed nor refused yet.
    open({"Kit"});
    auto const& kit = *social.selected;
    for (bool const is_listed_first : {false, true}) { // Only StarCraft II lists a whisper that may still be refused.
        SCOPED_TRACE(is_listed_first);
        send("gg");
        social.record_whisper(kit.peer, "gg", true, "");
        send("gg");
        if (is_listed_first)
            social.record_whisper(kit.peer, "gg", true, "");
        social.report_undelivered(kit.id, kit.peer, "gg", "");
        // In the first round the refused "gg" was not listed, so the thread is "gg" and "Not sent:
        // gg". The second round adds two "gg", loses the newer one to the refusal and gains
        // another "Not sent: gg", which makes 4.
        EXPECT_THAT(kit.thread, SizeIs(is_listed_first ? 4 : 2));
        EXPECT_EQ(kit.thread.back().text, "Not sent: gg");
    }
}

TEST_F(Whispers, DraftStaysWithItsConversation)
{
    open({"Kit"});
    social.whisper_input->set_text("for Kit");
    social.back_to_lists(view().now());
    // No `settle` has run since the slide back began, so Kit is still selected and the input was
    // never emptied.
    open({"Kit"});
    EXPECT_EQ(social.whisper_input->text(), "for Kit");

    // All 7 characters are selected, as they would be for a refused text. The thread has no "Not
    // sent: for Kit" line, though, so the text must still be kept as a draft.
    social.whisper_input->state.select(0, 7); // To copy the text, say.
    social.back_to_lists(view().now());
    open({"Bo"});
    EXPECT_EQ(social.whisper_input->text(), "");
    EXPECT_EQ(social.conversation_with({"Kit"}).draft, "for Kit");

    social.back_to_lists(view().now());
    // The slide takes 260 ms. One millisecond earlier Bo must still be selected, since the panel
    // is still sliding out.
    EXPECT_TRUE(social.settle(view().now() + 259ms));
    EXPECT_EQ(social.selected->peer.name, "Bo");
    EXPECT_FALSE(social.settle(view().now() + 260ms));
    EXPECT_FALSE(social.selected);
}

TEST_F(Whispers, TypedNameResolvesToThePersonThatTheSessionReports)
{
    open({"Kit"});
    // A whisper from "Kit#7" doesn't prove that the typed "Kit" meant this person, so it goes to a
    // conversation of its own and the typed target stays.
    social.record_whisper({"Kit#7", person_called("Kit#7")}, "hi", false, "");
    auto const first = send("are you there?").at(0);
    EXPECT_EQ(first.target, WhisperTarget{WhisperTarget::Name{"Kit"}});
    // The echo carries the conversation's id, and this ties the typed name to "Kit#8". Later
    // whispers go to that target.
    social.record_whisper({"Kit#8", person_called("Kit#8")}, first.text, true, "", first.conversation);
    EXPECT_EQ(send("you").at(0).target, person_called("Kit#8"));
}

TEST_F(Whispers, UndoDoesNotRestoreTextFromAnotherConversation)
{
    open({"Kit"});
    social.whisper_input->set_text("for Kit");
    open({"Bo"});
    social.whisper_input->state.step_back();
    EXPECT_EQ(social.whisper_input->text(), "");
}

} // namespace
} // namespace app
