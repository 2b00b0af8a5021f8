#include "app/products/scr/window.h"

#include "app/sessions/connection.h"
#include "app/testing/scripted_remastered.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
using enum scr::ScrChatKind;

struct RemasteredWindow : testing::Test, ScriptedRemastered {
    void type_in_the_composer(std::string_view line)
    {
        window().click("scr-composer");
        window().key("ctrl-a");
        window().type(line);
    }

    /// Returns the commands that the worker received.
    std::string submit(std::string_view line)
    {
        type_in_the_composer(line);
        window().key("enter");
        std::string sent;
        for (auto const& command : worker(game).take<SessionCommand::SendChat>())
            sent += "chat " + command.text;
        for (auto const& command : worker(game).take<SessionCommand::ScrJoin>())
            sent += "join " + command.channel;
        for (auto const& command : worker(game).take<SessionCommand::ScrSetStatus>())
            sent += "command " + command.status;
        return sent;
    }

    void lose_and_regain_the_connection(std::uint64_t account)
    {
        hear(ClientEvent::Stage{ConnectionStage::Offline});
        ASSERT_TRUE(view().disconnected_visible());
        reconnect(view(), game);
        sign_in(account);
    }

    std::string account_menu()
    {
        window().click("scr-account");
        window().advance(1s);
        auto const card = window().read("scr-account-menu");
        window().key("escape");
        window().advance(1s);
        return card.substr(0, card.find(" | SETTINGS"));
    }
};

TEST_F(RemasteredWindow, SendsLinesAsChatJoinsOrCommands)
{
    std::pair<char const*, char const*> const cases[] = {
        {"  gl hf ", "chat gl hf"},
        {"/me waves", "command /me waves"},
        {"/join", "command /join"},
        {"/joined up", "command /joined up"},
        {" /JOIN   Night  Owls ", "join Night  Owls"},
        {"/j\u3000둥지", "join 둥지"},
    };
    for (auto const& [line, sent] : cases) {
        EXPECT_EQ(submit(line), sent);
        EXPECT_EQ(draft(), "");
    }
    EXPECT_EQ(submit("  "), "");
}

TEST_F(RemasteredWindow, WhisperCommandWithoutAMessagePausesTheComposer)
{
    EXPECT_EQ(submit("/w Ilka hello"), "command /w Ilka hello");
    EXPECT_EQ(submit("hello, all"), "chat hello, all");

    EXPECT_EQ(submit("/w Ilka"), "");
    window().type("a secret");
    window().key("enter");
    EXPECT_EQ(worker(game).take<SessionCommand::ScrSetStatus>().at(0).status, "/w Ilka a secret");
    window().type("and more of it");
    window().key("enter");
    EXPECT_TRUE(worker(game).take<SessionCommand::SendChat>().empty());
    EXPECT_EQ(window().read("scr-composer"), "> | First press Enter to chat here");
}

TEST_F(RemasteredWindow, WhisperCommandWithoutAMessageWorksWithTheFriendsPanelOpen)
{
    window().click("scr-social-toggle");
    window().advance(1s);
    window().type("/w Ilka");
    window().key("enter");
    window().type("hello");
    window().key("enter");
    EXPECT_EQ(worker(game).take<SessionCommand::ScrSetStatus>().at(0).status, "/w Ilka hello");
}

TEST_F(RemasteredWindow, LinesThatCannotBeSentStayInTheComposer)
{
    hear(ClientEvent::Stage{ConnectionStage::Web});
    EXPECT_EQ(submit("/join Den"), "") << "nothing is sent while connecting";
    EXPECT_TRUE(window().shows("Not sent: /join Den"));

    hear(ClientEvent::Stage{ConnectionStage::Done});
    for (std::string const line : {"hello", "/me waves"}) {
        EXPECT_EQ(submit(line), "") << "nothing is sent without a channel";
        EXPECT_EQ(draft(), line);
    }
    EXPECT_EQ(submit("/join Den"), "join Den");
    EXPECT_EQ(window().read("scr-composer"), "> | Use /join to enter a channel");

    worker(game).end();
    type_in_the_composer("/away");
    window().key("enter");
    EXPECT_EQ(draft(), "/away");
}

TEST_F(RemasteredWindow, DraftSurvivesAReconnectButNotAnAccountChange)
{
    hear_line({Talk, "Ilka", "hi"});
    type_in_the_composer("my secret");
    lose_and_regain_the_connection(account_id);
    EXPECT_THAT(lines(), ElementsAre(StartsWith("YOU JOINED"), "Ilka: hi", StartsWith("YOU JOINED")));
    EXPECT_EQ(draft(), "my secret");

    lose_and_regain_the_connection(account_id + 1);
    window().click("scr-composer");
    window().key("ctrl-z");
    EXPECT_EQ(draft(), "");

    type_in_the_composer("another secret");
    press_sign_out(view());
    press_sign_out(view());
    EXPECT_EQ(draft(), "");
    EXPECT_FALSE(state().channel);
}

TEST_F(RemasteredWindow, LineEnteredWhileConnectingCanBeSentAfterwards)
{
    hear(ClientEvent::Stage{ConnectionStage::Offline});
    reconnect(view(), game);
    EXPECT_EQ(submit("sorry, I was cut off"), "");
    sign_in();
    EXPECT_EQ(draft(), "sorry, I was cut off");
    EXPECT_TRUE(window().shows("Not sent to Lobby: sorry, I was cut off"));
    window().key("enter");
    EXPECT_EQ(worker(game).take<SessionCommand::SendChat>().size(), 1);
}

TEST_F(RemasteredWindow, UndoDoesNotRestoreTextFromAnotherChannel)
{
    submit("for the lobby only");
    window().type("next");
    hear_members({member("Mira")}, 8, "The Den");
    for (int letters = 0; letters < 5; ++letters)
        window().key("ctrl-z");
    window().key("enter");
    EXPECT_TRUE(worker(game).take<SessionCommand::SendChat>().empty());
}

TEST_F(RemasteredWindow, RosterKeepsItsOrderWhileHovered)
{
    window().hover({"scr-roster-member", scr::scr_member_id("Mira")});
    hear_members({member("Mira"), member("Abe"), member("Ilka")});
    EXPECT_EQ(window().read("scr-roster-list"), "/// EVERYONE — 3 | Ilka | Mira | Abe");
    window().key("up");
    EXPECT_EQ(window().read("scr-roster-list"), "/// EVERYONE — 3 | Abe | Ilka | Mira");
    hear_members({member("Mira"), member("Abe")});
    window().hover("scr-composer");
    EXPECT_EQ(window().read("scr-roster-list"), "/// EVERYONE — 2 | Abe | Mira");
}

TEST_F(RemasteredWindow, TypingFiltersTheRosterAndEscapeLeavesIt)
{
    auto const header = [this] { return window().read("scr-roster-header"); };
    EXPECT_EQ(header(), "Lobby | 2 ONLINE");
    window().click({"scr-roster-member", scr::scr_member_id("Mira")});
    EXPECT_EQ(state().channel->roster.selection, scr::scr_member_id("Mira"));
    window().type("LK");
    window().advance(1s);
    EXPECT_EQ(header(), "Lobby |   /  LK | 1 / 2 | ×");
    EXPECT_EQ(window().read("scr-roster-list"), "/// EVERYONE — 1 | Ilka");
    window().key("escape");
    EXPECT_EQ(header(), "Lobby | TYPE TO FILTER");
    window().key("escape");
    EXPECT_EQ(header(), "Lobby | 2 ONLINE");
    window().advance(1s);
    EXPECT_FALSE(window().wants_frame());
}

TEST_F(RemasteredWindow, CopiesTheTranscriptsSelectionAfterThePointerHasLeft)
{
    hear_line({Talk, "Ilka", "first"});
    hear_line({Emote, "Mira", "nods"});
    auto const from = window().text_bounds("first"), to = window().text_bounds("nods");
    window().drag({from.x, from.center().y}, {to.right() + 5, to.center().y});
    window().hover("scr-composer");
    window().key("ctrl-c");
    EXPECT_EQ(desktop().clipboard, "first\n* Mira nods");
}

TEST_F(RemasteredWindow, AccountMenuShowsTheUsersPresenceInTheChannel)
{
    hear_members({member("Mira", "away", "avatar_zerg_queen")});
    EXPECT_EQ(account_menu(), "Mira | Away · Lobby");
    EXPECT_THAT(window().tree("scr-account"), HasSubstr("avatar_zerg_queen.jpg"));
    hear_members({member("Ilka")});
    EXPECT_EQ(account_menu(), "Mira#1234 | Presence unknown · Lobby");
    hear(ClientEvent::ScrChannel{{.id = lobby, .name = "Lobby", .left = true}});
    EXPECT_EQ(account_menu(), "Mira#1234 | Presence unknown · Battle.net");
    hear(ClientEvent::Stage{ConnectionStage::Web});
    EXPECT_EQ(account_menu(), "Mira#1234 | Connecting…");
    hear(ClientEvent::Stage{ConnectionStage::Done});
    EXPECT_EQ(account_menu(), "Mira#1234 | Presence unknown · Battle.net");
}

TEST_F(RemasteredWindow, GameCardShowsTheChannelAndItsMemberCount)
{
    window().click("scr-account");
    window().advance(1s);
    window().click("scr-account-games-list");
    window().advance(2s);
    hear_members({member("Mira"), member("Ilka"), member("Tom")}, 8, "The Den");
    auto const& card = view().games.card_texts.at(game);
    EXPECT_EQ(card.channel_name, "The Den");
    EXPECT_EQ(card.online_count, 3);
}

TEST(RemasteredPreview, ShowsTheSampleChannelBehindTheFriendsPanel)
{
    PreviewClient client("OMBRIVANTEL_PREVIEW_SCR_SOCIAL");
    client.window().advance(1s);
    EXPECT_EQ(client.window().read("scr-roster-header"), "Public Chat 1 | 3 ONLINE");
    EXPECT_TRUE(client.window().shows("Ready for a game?"));
    EXPECT_THAT(client.window().tree({"social-friend", 0}), HasSubstr("avatar_zerg_queen.jpg"));
}

} // namespace
} // namespace app
