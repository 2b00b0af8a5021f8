#include "app/state/social_model.h"

#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

WhisperTarget by_id(std::uint32_t id)
{
    return {WhisperTarget::MemberId{id}};
}

struct Whispers : testing::Test, ScriptedClient {
    Whispers() { connect(); }

    void open(Addressee const& peer) { social.open_conversation(peer, window().window(), view().now()); }

    std::vector<SessionCommand::Whisper> send(std::string_view text)
    {
        social.whisper_input->set_text(text);
        view().sc2_session().send_whisper();
        return worker().take<SessionCommand::Whisper>();
    }

    SocialModel& social = view().sc2_session().social;
};

TEST_F(Whispers, AreUnreadUntilTheirConversationIsOpened)
{
    social.record_whisper({"Name#1234"}, "one", false, "");
    social.record_whisper({"Name#1234"}, "two", false, "");
    social.record_whisper({"Name"}, "mine", true, "");
    auto const& conversation = social.conversation_with({"Name"});
    EXPECT_THAT(conversation.thread, SizeIs(3));
    EXPECT_EQ(conversation.unread, 2);

    open({"Name#1234"});
    for (int line = 0; line < 498; ++line)
        social.record_whisper({"Name"}, "more", false, "");
    EXPECT_EQ(social.unread_total(), 0);
    EXPECT_EQ(conversation.thread.front().text, "two");
    EXPECT_EQ(social.whisper_input->placeholder, "Whisper Name#1234");
}

TEST_F(Whispers, GoToThePersonWhoWasAddressed)
{
    chat(sc2::chat::FriendsSnapshot{{{.name = "Kit#1", .target = by_id(1)},
                                     {.name = "Kit#2", .target = by_id(2)},
                                     {.name = "Bo", .target = by_id(3)},
                                     {.name = "Abe", .target = by_id(4)}}});

    struct Case {
        Addressee addressed;
        WhisperTarget target;
    };
    Case const cases[] = {
        {{"Kit#2", by_id(20)}, by_id(2)},
        {{"Kit"}, by_id(1)},
        {{"Kit#3"}, {WhisperTarget::Name{"Kit#3"}}},
        {{"Bo#9"}, by_id(3)},
        {{"Abe", by_id(40)}, by_id(40)},
        {{"Nobody"}, {WhisperTarget::Name{"Nobody"}}},
    };
    for (auto const& [addressed, target] : cases) {
        SCOPED_TRACE(addressed.name);
        open(addressed);
        auto const sent = send("  hello ");
        ASSERT_THAT(sent, SizeIs(1));
        EXPECT_EQ(sent[0].peer, addressed.name);
        EXPECT_EQ(sent[0].text, "hello");
        EXPECT_TRUE(sent[0].target == target);
        EXPECT_EQ(social.whisper_input->text(), "");
    }

    open({"Kit#2"});
    chat(sc2::chat::FriendsSnapshot{{{.name = "Kit#1", .target = by_id(1)}, {.name = "Kit#2", .target = by_id(5)}}});
    EXPECT_TRUE(send("signed in anew").at(0).target == by_id(5));
}

TEST_F(Whispers, ATextThatCannotBeSentStays)
{
    open({"Kit"});
    EXPECT_THAT(send("   "), IsEmpty());
    worker().end();
    send("hello");
    EXPECT_EQ(social.whisper_input->text(), "hello");
}

TEST_F(Whispers, ADraftNeverPassesToAnotherPerson)
{
    open({"Kit"});
    social.whisper_input->set_text("for Kit");
    social.back_to_lists(view().now());
    open({"Kit"});
    EXPECT_EQ(social.whisper_input->text(), "for Kit");

    social.back_to_lists(view().now());
    open({"Bo"});
    EXPECT_EQ(social.whisper_input->text(), "");

    social.back_to_lists(view().now());
    EXPECT_TRUE(social.settle(view().now() + 259ms));
    EXPECT_EQ(social.selected->peer.name, "Bo");
    EXPECT_FALSE(social.settle(view().now() + 260ms));
    EXPECT_FALSE(social.selected);
}

TEST_F(Whispers, WhatWasBegunForANameIsNotHandedToItsNextBearer)
{
    WhisperTarget const account{WhisperTarget::AccountId{7}};
    open({"Kit"});
    social.whisper_input->set_text("for Kit");
    social.record_whisper({"Kit#7", account}, "hi", false, "");
    EXPECT_EQ(send("for Kit").at(0).target, WhisperTarget{WhisperTarget::Name{"Kit"}});
    social.record_whisper({"Kit#7", account}, "who?", false, "");
    EXPECT_EQ(send("you").at(0).target, account);
}

TEST_F(Whispers, AMemberWhoHasComeBackIsLookedUpAnew)
{
    enter();
    say("/w Ilka before");
    auto returned = sample_member(9, "Ilka#77");
    chat(sc2::chat::RosterUpdate{{sample_member(2, "Ilka#78"), returned}, true, 0});
    advance(1s);
    window().type("after");
    window().key("enter");
    EXPECT_TRUE(worker().take<SessionCommand::Whisper>().at(1).target == by_id(*returned.presence_id));
}

TEST_F(Whispers, UndoBringsBackNothingThatWasMeantForAnother)
{
    open({"Kit"});
    social.whisper_input->set_text("for Kit");
    open({"Bo"});
    social.whisper_input->state.step_back();
    EXPECT_EQ(social.whisper_input->text(), "");
}

} // namespace
} // namespace app
