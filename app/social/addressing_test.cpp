// Whispers reach the intended person, or are reported as not sent.

#include "app/testing/realm_client.h"
#include "core/battle_tag.h"

#include <gmock/gmock.h>

namespace app {
namespace {

// A connected client in the game whose realm notes the recipient of whispers. The handler returns
// AsUsual, so the realm still delivers or rejects them itself. A repeated text would overwrite the
// earlier entry, so a test needs a different text for each whisper whose recipient it checks.
struct Addressing : testing::Test, RealmClient {
    Addressing()
    {
        realm->world().intercept([this](realm::Visitor&, realm::ChatRequest const& request) {
            if (auto const* whisper = std::get_if<realm::request::Whisper>(&request))
                recipients[whisper->body] = whisper->presence_id;
            return realm::ChatWorld::Handling::AsUsual;
        });
        await_connection();
        enter();
    }
    // The handler holds `this`. It has to go before `recipients` is destroyed, and a destructor's
    // body runs before that.
    ~Addressing() override { realm->world().intercept({}); }

    realm::Person& person(std::string_view name) { return stage()->named(name); }

    SocialModel& social() { return view().active_session().social; }
    std::string const& in_whisper_input() { return social().whisper_input->text(); }

    realm::Person& befriend_abe(std::string tag)
    {
        return stage()->add({.name = "Abe", .relation = realm::Relation::AccountFriend, .battle_tag = std::move(tag)});
    }

    // Returns once the text is the last line of some listed conversation, so a test can go on
    // knowing that the client has processed it.
    void hear(realm::Person const& from, std::string const& text)
    {
        auto const& user = person(user_name);
        stage()->whisper(from, user, text);
        await(text, [&] {
            return std::ranges::any_of(social().listed_conversations(),
                                       [&](auto const* one) { return one->thread.back().text == text; });
        });
    }

    /// Opens the friends panel, then the conversation whose unread line is `text`.
    void open_unread(std::string const& text)
    {
        close_panel();
        window().click("friends");
        window().advance(500ms);
        window().click_text(text);
        window().advance(500ms);
    }

    void close_panel()
    {
        if (view().shell_overlay.present())
            window().key("escape");
        window().advance(500ms);
    }

    std::uint32_t recipient_of(std::string const& text)
    {
        // The realm may not have received the whisper yet when the key press returns, hence the
        // wait. The lock is a named variable, because a temporary would release it before the map
        // is read.
        await(text, [&] {
            auto const held = stage();
            return recipients.contains(text);
        });
        auto const held = stage();
        return recipients.at(text);
    }

    /// Sends a whisper in the open conversation. Returns the recipient's presence id.
    std::uint32_t answer(std::string const& text)
    {
        window().type(text);
        window().key("enter");
        return recipient_of(text);
    }

    std::map<std::string, std::uint32_t> recipients; ///< Presence ids by whisper text. `stage()` locks the map.
};

TEST_F(Addressing, RepliesGoToTheSenderAndNotToANamesake)
{
    befriend_abe("Abe#1111");
    // Juniper is the name of an existing friend too, so both senders have a namesake among the
    // friends. The other Abe was added first, so taking the first match by name would pick the
    // wrong person.
    realm::Person const* const senders[] = {&befriend_abe("Abe#2222"), &stage()->add({.name = "Juniper"})};
    // Seven friends are there from the start and the two Abes make nine. The new Juniper has no
    // relation to the user and doesn't count.
    await("the friends", [this] { return social().entries.size() == 9; });
    for (auto const* sender : senders) {
        SCOPED_TRACE(sender->name);
        hear(*sender, "is that you, asks " + sender->name);
        open_unread("is that you, asks " + sender->name);
        EXPECT_EQ(answer("yes, " + sender->name), sender->id);
    }
}

TEST_F(Addressing, NamesakesHaveSeparateConversationsAndTheUserChoosesBetweenThem)
{
    auto const& known = person("Juniper");
    auto const& stranger = stage()->add({.name = "Juniper"});
    await("the friends", [this] { return !social().entries.empty(); });
    // The stranger hasn't spoken yet, so the name has one candidate and the command sends without
    // asking.
    say("/w Juniper first");
    EXPECT_EQ(recipient_of("first"), known.id);

    // The conversation with the friend is open from here on. The stranger speaks before and after
    // the friend, so a reply to the latest sender would go to the wrong person.
    hear(stranger, "let me in");
    hear(known, "go on");
    hear(stranger, "please");
    EXPECT_EQ(answer("second"), known.id);
    EXPECT_THAT(window().read("conversation-scroll"),
                testing::AllOf(testing::HasSubstr("go on"), testing::Not(testing::HasSubstr("please"))));

    close_panel();
    // Now the user has conversations with both, and the same command is ambiguous.
    say("/w Juniper which of you?");
    EXPECT_EQ(sc2_ui().inputs.composer->text(), "/w Juniper which of you?")
        << "the line stays until the user has chosen a person";
    EXPECT_THAT(window().read("join-command-popup"), testing::HasSubstr("Juniper#"));
    // One step up from the initial choice reaches the stranger.
    window().key("up");
    window().key("enter");
    EXPECT_EQ(recipient_of("which of you?"), stranger.id);
}

TEST_F(Addressing, RepliesOfACharacterFriendJoinTheSameConversation)
{
    auto const& distant = stage()->add({.name = "Faraway", .relation = realm::Relation::CharacterFriend});
    // Seven friends and the new one.
    await("the friend", [this] { return social().entries.size() == 8; });
    say("/w Faraway hello");
    EXPECT_EQ(recipient_of("hello"), distant.id);
    hear(distant, "hello yourself");
    EXPECT_EQ(social().listed_conversations().size(), 1);
}

TEST_F(Addressing, WhisperCommandSendsAtOnceToANamePrefixButNotToASubstring)
{
    // "Rick" is found inside "Brick" but doesn't begin it. The command therefore opens the
    // conversation and leaves the text in the input.
    say("/w Rick secret");
    EXPECT_EQ(in_whisper_input(), "secret") << "not sent until the user has seen the full name";
    EXPECT_EQ(strip_discriminator(social().selected->peer.name), "Brick");
    // Removes the unsent draft, so that it can't be mixed up with the next whisper.
    social().whisper_input->clear();
    close_panel();
    say("/w Bri hello");
    EXPECT_EQ(recipient_of("hello"), person("Brick").id);
    // Checked last, after a later whisper has arrived. If "secret" had been sent, it would have
    // had time to arrive as well.
    auto const held = stage();
    EXPECT_FALSE(recipients.contains("secret"));
}

TEST_F(Addressing, FailedWhisperIsReportedInItsConversation)
{
    auto& gone = stage()->add({.name = "Gone"});
    hear(gone, "bye");
    // The client has learned the name "Gone" from the whisper. After the renaming the realm knows
    // nobody by it, so the answer fails, and the report uses the name that the user knows.
    stage()->named("Gone").name = "Renamed";
    open_unread("bye");
    window().type("wait");
    window().key("enter");
    await_text("Could not whisper Gone");
    await_text("Not sent: wait");
}

TEST_F(Addressing, RefusedLineIsReported)
{
    selected_tab().channel_slot = 5; // The session doesn't know this slot.
    say("too early");
    await_text("You are no longer in General.");
    await_text("Not sent to General: too early");
}

} // namespace
} // namespace app
