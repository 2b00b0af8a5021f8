// All whispers with a person are in one conversation, whichever of the person's names they carry. Whispers with a
// namesake are in another.

#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using enum ProductKind;
using session::ClientEvent;
using testing::HasSubstr;
using testing::Not;

/// A whisper as a game reports it, without the text.
struct Report {
    std::string name;
    // For Remastered, 0 is reported as no account at all. The other games pass the number on as it
    // is.
    std::uint32_t account = 0;
    bool outgoing = false;
};

// Puts the same report into the form that each game's session uses. StarCraft II wraps the account
// in a whisper target next to the name, while the other two carry a plain number.
ClientEvent event_of(ProductKind game, Report const& report, std::string const& text)
{
    auto const& [name, account, outgoing] = report;
    if (game == Remastered)
        return {ClientEvent::ScrChat{
            {scr::ScrChatKind::Whisper, name, text, account ? std::optional(account) : std::nullopt, outgoing}}};
    if (game == Warcraft3)
        return {ClientEvent::Wc3Chat{{wc3::Wc3Activity::Whisper{name, text, account, outgoing}}}};

    return {
        ClientEvent::Sc2Chat{sc2::chat::Whisper{name, text, outgoing, {{name, {WhisperTarget::AccountId{account}}}}}}};
}

/// A client in a game, where the user's only friend is "Kestrel#3749", account 49.
struct ClientWithFriend : ScriptedClient {
    // Prepares all three games alike, whichever the test plays. The classic games each go through
    // the web stage, their account and then the final stage. Each game reports the friend in its
    // own type of list but with the same account, 49. The client enters the game last, when its
    // friend is known.
    explicit ClientWithFriend(ProductKind in_game) : game(in_game)
    {
        connect({"S2", "S1", "W3"});
        for (auto const classic : {Remastered, Warcraft3}) {
            report(ClientEvent::Stage{ConnectionStage::Web}, classic);
            report(ClientEvent::AccountGames{{account_id, "Mira#1234"}}, classic);
            report(ClientEvent::Stage{ConnectionStage::Done}, classic);
        }
        chat(sc2::chat::FriendsSnapshot{{{.name = "Kestrel#3749",
                                          .presence = sc2::PresenceKind::Available,
                                          .target = {WhisperTarget::AccountId{49}}}}});
        report(ClientEvent::ScrFriends{{{"Kestrel#3749", {}, 49}}}, Remastered);
        report(ClientEvent::Wc3Friends{{{"Kestrel#3749", 49}}}, Warcraft3);
        enter(game);
    }

    // Delivers the whisper through the session of the game under test, then lets a second pass so
    // that the window shows the result.
    void hear(Report const& whisper, std::string const& text)
    {
        report(event_of(game, whisper, text), game);
        window().advance(1s);
    }

    void open_panel()
    {
        // Closes an open panel first, because the buttons are toggles and a click could otherwise
        // close it.
        if (view().shell_overlay.present())
            window().key("escape");
        window().advance(1s);
        // Indexed by `index_of(game)`, so the order must stay StarCraft II, Remastered, Warcraft
        // III.
        toolkit::Id const buttons[] = {"friends", "scr-social-toggle", "wc3-social-toggle"};
        window().click(buttons[index_of(game)]);
        window().advance(1s);
    }

    // Takes any text that a row shows: a name, or the last line of a conversation.
    void open(std::string const& row)
    {
        open_panel();
        window().click_text(row);
        window().advance(1s);
    }

    /// Sends a whisper in the open conversation. Returns the target that the worker received.
    WhisperTarget answer(std::string const& text)
    {
        window().type(text);
        window().key("enter");
        // Takes the commands out of the worker, so that the next answer doesn't find this one's
        // target again.
        auto const sent = worker(game).take<SessionCommand::Whisper>();
        return sent.empty() ? WhisperTarget{} : sent[0].target;
    }

    std::string conversation() { return window().read("conversation-viewport"); }

    ProductKind game;
};

// Plays whispers before and after the conversation is opened, with the person's name written in
// different ways, and expects all of them in view. In the Remastered case with the friend, "word
// 0" goes out to "Kestrel#3749", "word 1" comes from "Kestrel" and "word 2" from "Kestrel#3749".
// The account, 49, is what they have in common.
TEST(OneConversation, HoldsAllWhispersWithAPerson)
{
    constexpr bool outgoing = true;
    struct Case {
        char const* name;
        ProductKind game;
        std::vector<Report> before; ///< Whispers before the conversation is opened.
        std::string opened_by;      ///< A text to click, or a command.
        std::vector<Report> after;  ///< Whispers while the conversation is open.
    };
    // A case opens either a friend's row by name or a conversation by its name or last line. "word
    // 0" is the text of the first whisper.
    Case const cases[] = {
        {"a friend", StarCraft2, {}, "Kestrel", {{"Kestrel#3749", 49, outgoing}, {"Kestrel#3749", 49}}},
        {"a friend",
         Remastered,
         {},
         "Kestrel",
         {{"Kestrel#3749", 49, outgoing}, {"Kestrel", 49}, {"Kestrel#3749", 49}}},
        {"a friend", Warcraft3, {}, "Kestrel", {{"Battle.net account 49", 49, outgoing}, {"Kestrel#3749", 49}}},

        {"a stranger", StarCraft2, {{"Brick#056", 7}}, "word 0", {{"Brick#056", 7, outgoing}, {"Brick#056", 7}}},
        {"a character", Remastered, {{"Brick", 56}}, "word 0", {{"Brick#3756", 56, outgoing}, {"Brick", 56}}},
        {"an account", Remastered, {{"Brick#3756", 56}}, "word 0", {{"Brick#3756", 56, outgoing}, {"Brick", 56}}},
        {"a stranger", Warcraft3, {{"Brick#3756", 56}}, "word 0", {{"Battle.net account 56", 56, outgoing}}},
        {"a stranger whose name is reported late",
         Warcraft3,
         {{"Battle.net account 56", 56, outgoing}},
         "Battle.net account 56",
         {{"Brick#3756", 56}}},

        {"a typed name", Remastered, {{"Brick", 56, outgoing}}, "Brick", {{"Brick#3756", 56}, {"Brick", 56}}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(std::string(display_name(c.game)) + ", " + c.name);
        ClientWithFriend client(c.game);
        int words = 0;
        // The counter runs through both lists, so each whisper in a case has its own text. No case
        // has more than three, so no number is the beginning of another.
        auto const hear = [&](Report const& whisper) { client.hear(whisper, "word " + std::to_string(words++)); };

        std::ranges::for_each(c.before, hear);
        if (c.opened_by.starts_with('/'))
            client.say(c.opened_by);
        else
            client.open(c.opened_by);
        std::ranges::for_each(c.after, hear);

        for (int word = 0; word < words; ++word)
            EXPECT_THAT(client.conversation(), HasSubstr("word " + std::to_string(word)));
        client.open_panel();
        // The numbers of these rows start at 0, so a row 1 would mean that a whisper had opened a
        // second conversation.
        EXPECT_FALSE(client.window().has({"social-whisper", 1}));
    }
}

TEST(OneConversation, ExcludesWhispersWithANamesake)
{
    struct Case {
        char const* name;
        ProductKind game;
        Report person;
        Report namesake;
    };
    // The pairs differ in account, and some in nothing else: two Remastered characters are both
    // "Brick", with 56 and 57. Others differ in the number after the name, or in whether there is
    // one.
    Case const cases[] = {
        {"two strangers", StarCraft2, {"Brick#056", 7}, {"Brick#057", 8}},
        {"two accounts", Remastered, {"Brick#3756", 56}, {"Brick#3757", 57}},
        {"an account and a character", Remastered, {"Brick#3756", 56}, {"Brick", 57}},
        {"two characters", Remastered, {"Brick", 56}, {"Brick", 57}},
        {"two accounts", Warcraft3, {"Brick#3756", 56}, {"Brick#3757", 57}},
        {"a friend and a stranger", StarCraft2, {"Kestrel#3749", 7}, {"Kestrel#057", 8}},
        {"a friend and a character", Remastered, {"Kestrel#3749", 49}, {"Kestrel", 57}},
        {"a friend and a stranger", Warcraft3, {"Kestrel#3749", 49}, {"Kestrel#3757", 57}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(std::string(display_name(c.game)) + ", " + c.name);
        ClientWithFriend client(c.game);
        client.hear(c.person, "it's me");
        client.open("it's me");
        auto const person = client.answer("hello");

        // Leaves half a line in the input while the namesake whispers. The answer then completes
        // it to "just between us", which must still go to the first person.
        client.window().type("just between ");
        client.hear(c.namesake, "no, it's me");
        EXPECT_THAT(client.conversation(), Not(HasSubstr("no, it's me")));
        EXPECT_EQ(client.answer("us"), person);

        // The namesake's line is the preview of a separate row, and an answer from there has
        // another target.
        client.open("no, it's me");
        EXPECT_THAT(client.conversation(), HasSubstr("no, it's me"));
        EXPECT_NE(client.answer("who are you?"), person);
    }
}

TEST(OneConversation, ContinuesBeforeTheFriendsListArrivesAgain)
{
    ClientWithFriend client(StarCraft2);
    sc2::chat::FriendsSnapshot const friends{
        {{.name = "Marrow", .presence = sc2::PresenceKind::Available, .target = {WhisperTarget::AccountId{50}}}}};
    client.chat(friends);
    client.open("Marrow");
    client.hear({"Marrow", 50, true}, "hello");

    // Connects again without a friends list, so the next whisper arrives before the client is told
    // again who account 50 is. The list follows afterwards and must not split the conversation
    // either.
    client.connect();
    client.hear({"Marrow", 50}, "hello yourself");
    client.chat(friends);
    client.open_panel();
    EXPECT_FALSE(client.window().has({"social-whisper", 1}));
    // The remaining row holds the old conversation, and an answer from it still goes to the
    // account.
    client.window().click({"social-whisper", 0});
    EXPECT_EQ(client.answer("are you there?"), WhisperTarget{WhisperTarget::AccountId{50}});
}

} // namespace
} // namespace app
