#include "app/products/wc3/window.h"

#include "app/sessions/connection.h"
#include "app/testing/scripted_reforged.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

struct ReforgedWindow : testing::Test, ScriptedReforged {
    void write(std::string_view line)
    {
        window().click("wc3-composer");
        window().key("ctrl-a");
        window().type(line);
    }

    /// Returns the commands that the worker received since the last call.
    std::string sent()
    {
        std::string commands;
        for (auto const& chat : worker(game).take<SessionCommand::SendChat>())
            commands += fmt::format("chat {} {}", chat.slot, chat.text);
        for (auto const& join : worker(game).take<SessionCommand::Wc3Join>())
            commands += "join " + join.channel;
        for (auto const& leave : worker(game).take<SessionCommand::Leave>())
            commands += fmt::format("leave {}", leave.slot);
        return commands;
    }

    std::string submit(std::string_view line)
    {
        write(line);
        window().key("enter");
        return sent();
    }

    void begin_closing(std::uint8_t slot) { window().click({"close-channel-tab", state().tab_in_slot(slot)->tab_id}); }

    void select(std::uint8_t slot)
    {
        window().click(tab(slot));
        window().advance(1s);
    }
};

TEST_F(ReforgedWindow, SendsLinesAsChatOrJoinsAndRefusesOtherCommands)
{
    enter_channel("Tavern", 3);
    struct Case {
        char const *line, *sent, *left, *tabs;
    };
    Case const cases[] = {
        {"  gl hf ", "chat 3 gl hf", "", "Square [Tavern]"},
        {"/J  Night Owls ", "join Night Owls", "", "Square [Tavern]"},
        {"/JOIN   square ", "", "", "[Square] Tavern"},
        {"again", "chat 0 again", "", "[Square] Tavern"},
        {"  ", "", "  ", "[Square] Tavern"},
        {"/w Ilka secret", "", "", "[Square] Tavern"},
    };
    for (auto const& expected : cases) {
        SCOPED_TRACE(expected.line);
        EXPECT_EQ(submit(expected.line), expected.sent);
        EXPECT_EQ(draft(), expected.left);
        EXPECT_EQ(tabs(), expected.tabs);
    }
    EXPECT_THAT(lines(),
                ElementsAre(StartsWith("You entered"), StartsWith("!  Reforged supports /join <realm> in this client."),
                            "!  Not sent: /w Ilka secret"));
}

TEST_F(ReforgedWindow, UnsentLinesAreReported)
{
    submit("for the Square");
    enter_channel("Tavern", 1);
    hear(ClientEvent::LineRefused{"for the Square", {"Square", "Square"}});
    EXPECT_TRUE(window().shows("Not sent to Square: for the Square"));

    state().tab_in_slot(1)->slot.reset();
    EXPECT_EQ(submit("hello"), "");
    EXPECT_EQ(draft(), "hello");
    EXPECT_TRUE(window().shows("Not sent to Tavern: hello"));
}

TEST_F(ReforgedWindow, NotSentReportWaitsForANewTabWhileTheOnlyTabIsClosing)
{
    begin_closing(0);
    hear(ClientEvent::LineRefused{"for the Tavern", {"Tavern", "Tavern"}});
    window().advance(1s);
    EXPECT_EQ(tabs(), "");
    enter_channel("Keep", 1);
    EXPECT_TRUE(window().shows("Not sent to Tavern: for the Tavern"));
}

TEST_F(ReforgedWindow, AddButtonBeginsAJoinCommandInTheComposer)
{
    write("half a line");
    window().click("add-channel");
    window().key("enter"); // The name is still missing.
    EXPECT_FALSE(window().shows("Not sent: /join"));
    window().click("add-channel");
    window().hover("wc3-roster-list");
    window().type("Tavern");
    window().key("enter");
    EXPECT_EQ(sent(), "join Tavern");
}

TEST_F(ReforgedWindow, ClosesTheRightTabEvenIfTheServerRemovesAnotherMeanwhile)
{
    enter_channel("Tavern", 1);
    enter_channel("Arena", 2);
    enter_channel("Keep", 3);
    begin_closing(1);
    report(ClientEvent::Wc3Chat{{Activity::ChannelLeft{0}}}, game);
    window().advance(1s);
    EXPECT_EQ(tabs(), "Arena [Keep]");
    EXPECT_EQ(sent(), "leave 1");

    begin_closing(3);
    report(ClientEvent::Wc3Chat{{Activity::ChannelLeft{3}}}, game);
    report(ClientEvent::Wc3Chat{{Activity::ChannelEntered{"Heir", 0, 3}}}, game);
    window().advance(1s);
    EXPECT_EQ(tabs(), "[Arena] Heir");
    EXPECT_EQ(sent(), "");
    EXPECT_FALSE(window().wants_frame());
}

TEST_F(ReforgedWindow, DraggedTabKeepsItsSlot)
{
    enter_channel("Tavern", 1);
    auto const first = window().bounds(tab(0));
    window().drag(window().bounds(tab(1)).center(), {first.x + 10, first.center().y});
    window().advance(1s);
    EXPECT_EQ(tabs(), "[Tavern] Square");
    EXPECT_EQ(submit("hi"), "chat 1 hi");
}

TEST_F(ReforgedWindow, EachTabHasItsOwnFilterEvenAfterUndo)
{
    auto const header = [this] { return window().read("wc3-roster-header"); };
    window().click("wc3-roster-header");
    window().type("lk");
    write("for everybody");
    enter_channel("Tavern", 1, {member("Tom#9", 9)});
    EXPECT_EQ(header(), "Players | 1 players");
    window().click("wc3-roster-header");
    window().key("ctrl-z");
    EXPECT_EQ(header(), "Players | type to filter");

    select(0);
    EXPECT_EQ(header(), "Players |   /  lk | 1 / 2 | ×");
    EXPECT_EQ(draft(), "for everybody");
    begin_closing(0);
    window().advance(1s);
    window().click("wc3-roster-header");
    window().key("ctrl-z");
    EXPECT_EQ(window().read("wc3-roster-list"), "EVERYONE — 1 | Tom");
}

TEST_F(ReforgedWindow, ManyTabsAndALongAccountNameDoNotOverlap)
{
    hear(ClientEvent::AccountGames{{account_id, std::string(60, 'W') + "#1"}});
    for (std::uint8_t slot = 1; slot < 9; ++slot)
        enter_channel(fmt::format("Hall {}", slot), slot);
    auto const plaque = window().bounds("wc3-account-plaque");
    EXPECT_LE(window().bounds("add-channel").right(), plaque.x);
    EXPECT_LE(window().bounds(tab(8)).right(), window().bounds("add-channel").x);
    EXPECT_LE(plaque.right(), window().bounds("minimize-window").x);
}

TEST_F(ReforgedWindow, CopiesTheSelectionAndClearsItWhenTheTabChanges)
{
    hear_of(Activity::ChannelNotice{"first"});
    hear_of(Activity::MemberJoined{"Tom#9"});
    auto const from = window().text_bounds("first"), to = window().text_bounds("Tom entered the channel.");
    window().drag({from.x, from.center().y}, {to.right() + 5, to.center().y});
    window().hover("wc3-composer");
    window().key("ctrl-c");
    EXPECT_EQ(desktop().clipboard, "first\nTom entered the channel.");
    enter_channel("Tavern", 1);
    EXPECT_FALSE(state().tab_in_slot(0)->transcript.selection->has_selection());
}

TEST_F(ReforgedWindow, DraftSurvivesAReconnectButNotAnAccountChange)
{
    for (auto const& [account, left] : {std::pair{account_id, "my secret"}, {account_id + 1, ""}}) {
        enter_channel("Tavern", 1);
        begin_closing(1);
        write("my secret");
        hear(ClientEvent::Stage{ConnectionStage::Offline});
        reconnect(view(), game);
        sign_in(account);
        EXPECT_EQ(tabs() + sent(), "[Square]");
        EXPECT_EQ(draft(), left);
    }
}

TEST_F(ReforgedWindow, TabFromBeforeAReconnectIsSelectedWhenTheUserRejoinsItsChannel)
{
    enter_channel("Tavern", 1);
    hear(ClientEvent::Stage{ConnectionStage::Offline});
    reconnect(view(), game);
    sign_in();
    window().advance(1s);
    EXPECT_EQ(tabs(), "[Square] Tavern");
    EXPECT_EQ(submit("/join Tavern"), "join Tavern");
    enter_channel("Tavern", 1);
    EXPECT_EQ(tabs(), "Square [Tavern]");
}

TEST_F(ReforgedWindow, AccountButtonMenuAndCardShowTheUserAndNotANamesake)
{
    using enum wc3::Wc3Status;
    hear_members({member("Mira#1234", account_id, Online, "p100")});
    enter_channel("Tavern", 1, {member("Mira#1", 7, Online, "p101"), member("Tom#9", 9)});
    hear(ClientEvent::Wc3Clan{{.state = wc3::Wc3ClanSnapshot::Member{.tag = "OWLS"}}});
    EXPECT_EQ(window().read("wc3-account-plaque"), "Mira | Europe");
    EXPECT_THAT(window().tree("wc3-account-plaque"), HasSubstr("p100.png"));

    window().click("wc3-account-plaque");
    window().advance(1s);
    EXPECT_THAT(window().read("wc3-account-menu"), StartsWith("Mira | Online · Tavern"));
    EXPECT_THAT(window().tree("wc3-account-menu"), HasSubstr("p100.png"));

    window().click("wc3-account-games-list");
    window().advance(2s);
    auto const& card = view().games.card_texts.at(game);
    EXPECT_EQ(card.channel_name, "Tavern");
    EXPECT_EQ(card.online_count, 2);
    EXPECT_EQ(card.clan_tag, "OWLS");
}

} // namespace
} // namespace app
