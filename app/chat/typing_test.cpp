// Tests who reads what the user types, in all three games.

#include "app/products/sc2/actions/conversations.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_reforged.h"
#include "app/testing/scripted_remastered.h"
#include "system/testing/seeded_random.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

namespace app {
namespace {

using enum ProductKind;
using session::ClientEvent;

// The usual placeholder. `composer()` translates the one that is worded differently, so that the
// tables can expect the same text in every game.
constexpr char const* open = "Press Enter to chat";
// This text and the next two must equal those in `composer_placeholder` word for word, since the
// tests compare whole strings and look for key names in them.
constexpr char const* press_enter = "First press Enter to chat here";
constexpr char const* press_escape = "First press Escape to chat here";
constexpr char const* press_both = "First press Escape, then Enter to chat here";

/// A game's window with one open channel. Ilka is a member of it, and Kestrel is a friend of the user.
struct GameWindow {
    explicit GameWindow(ProductKind kind) : game(kind)
    {
        if (game == Remastered)
            client = std::make_unique<ScriptedRemastered>();
        if (game == Warcraft3)
            client = std::make_unique<ScriptedReforged>();
        if (game == StarCraft2) {
            client = std::make_unique<ScriptedClient>();
            client->connect();
            client->enter();
        }
        // All three calls run for every game, but `chat` drops those for the other games, so
        // exactly one list of friends arrives.
        chat(ClientEvent::ScrFriends{{{"Kestrel#3749", {}, 49}}}, Remastered);
        chat(ClientEvent::Wc3Friends{{{"Kestrel#3749", 49}}}, Warcraft3);
        chat(ClientEvent::Sc2Chat{sc2::chat::FriendsSnapshot{{{.name = "Kestrel#3749",
                                                               .presence = sc2::PresenceKind::Available,
                                                               .target = {WhisperTarget::AccountId{49}}}}}},
             StarCraft2);
        // Every act begins with the pointer at this point, which the acts also use for clicks
        // beside a panel.
        window().move({300, 300});
    }

    toolkit::TestWindow& window() const { return client->window(); }
    OmbrivantelView& view() const { return client->view(); }

    void chat(ClientEvent event, ProductKind only_in) const
    {
        if (game == only_in)
            client->report(std::move(event), game);
    }

    void pause() const
    {
        // Each step is longer than a line's fade-in (350 ms), a tab switch (235 ms) and a tab's
        // closing (150 ms), so a test sees the state after these animations.
        client->advance(400ms);
        window().advance(400ms);
    }

    /// Clicks the element whose id is listed for this game.
    void click(PerProduct<toolkit::Id> const& ids) const
    {
        // The lists name the id for StarCraft II first, then Remastered, then Warcraft III, and
        // must keep the order of `index_of`.
        window().click(ids[index_of(game)]);
        pause();
    }
    void click_friends() const { click({"friends", "scr-social-toggle", "wc3-social-toggle"}); }
    void click_ilka() const
    {
        click({toolkit::Id{"roster-user", 2}, toolkit::Id{"scr-roster-member", scr::scr_member_id("Ilka")},
               toolkit::Id{"wc3-roster-member", ScriptedReforged::ilka}});
    }
    void open_kestrel() const
    {
        // The button also closes the panel if it is open, so this must be called with the friends
        // closed.
        click_friends();
        window().click_text("Kestrel");
        pause();
    }

    void enter_line(std::string_view line) const
    {
        // The text goes wherever the window directs it, not necessarily to the composer. An empty
        // line presses Enter alone, which submits what was typed before.
        window().type(line);
        window().key("enter");
    }

    /// Sends the line and returns who received it: a channel's name, a person's name or "nobody".
    std::string reader_of(std::string const& line) const
    {
        enter_line(line);
        auto& worker = client->worker(game);
        std::string readers;
        // Lines that an act sent earlier are taken here too, but have another text and are
        // ignored. The names are joined, so a line sent twice, or to both a channel and a person,
        // matches no expected reader.
        for (auto const& sent : worker.take<SessionCommand::SendChat>())
            if (sent.text == line)
                readers += sent.audience.name;
        for (auto const& sent : worker.take<SessionCommand::Whisper>())
            if (sent.text == line)
                readers += sent.peer;
        return readers.empty() ? "nobody" : readers;
    }

    /// Returns the name of the channel that is in view or was last in view.
    std::string channel() const { return view().session(game).shown.name; }
    /// Returns the composer's text, or its placeholder if it is empty.
    std::string composer() const
    {
        constexpr PerProduct<std::string_view> ids{"composer", "scr-composer", "wc3-composer"};
        auto const text = window().read(ids[index_of(game)]);
        // A text read as "> | hello" becomes "hello"; without that beginning, it is kept whole.
        auto const placeholder = text.substr(text.starts_with("> | ") ? 4 : 0);
        return placeholder == "Speak to the realm…" ? open : placeholder;
    }

    ProductKind game;
    // The methods of `GameWindow` are const because they change only the client that this points
    // to, which lets the acts take a const window.
    std::unique_ptr<ScriptedClient> client;
};

// A row of the tables below. The first test checks `composer` and `reader` after the act; the
// second uses only the act and follows the placeholder that it finds.
struct Act {
    char const* name;
    std::function<void(GameWindow const&)> act;
    char const* composer; ///< The expected placeholder after the act.
    char const* reader;   ///< Who gets the next line if the user ignores the placeholder.
};

// Stands for the channel in view after the act, whose name differs between games. The test
// compares the pointer and not the characters, so rows must use this constant.
constexpr char const* the_channel = "";

Act const acts_in_every_game[] = {
    {"nothing", [](auto&) {}, open, the_channel},
    {"opened the friends and closed them with Escape",
     [](auto& game) {
         // With no conversation open, `closing_resumes` is true, so closing the friends also picks
         // the channel in view again.
         game.click_friends();
         game.window().key("escape");
     },
     open, the_channel},
    {"opened a conversation and closed the friends with their button",
     [](auto& game) {
         game.open_kestrel();
         game.click_friends();
     },
     open, the_channel},
    {"opened the friends and clicked beside them",
     [](auto& game) {
         game.click_friends();
         game.window().click({300, 300});
     },
     open, the_channel},
    {"opened and closed the settings",
     [](auto& game) {
         overlays::open_settings(game.view());
         game.pause();
         game.window().click("settings-close");
     },
     open, the_channel},
    {"closed a notice",
     [](auto& game) {
         show_plain_notice(game.view(), "STATUS", "something");
         game.pause();
         game.window().key("escape");
     },
     open, the_channel},
    {"opened the friends", [](auto& game) { game.click_friends(); }, press_escape, "nobody"},
    {"opened a conversation", [](auto& game) { game.open_kestrel(); }, press_escape, "Kestrel#3749"},
    {"opened a conversation and closed it",
     [](auto& game) {
         game.open_kestrel();
         game.window().key("escape");
     },
     open, the_channel},
    {"sent a whisper and closed the conversation",
     [](auto& game) {
         // The whisper has been sent, so its input is empty and closing the conversation resumes
         // the composer. The next row differs only in the text left in that input.
         game.open_kestrel();
         game.enter_line("hello");
         game.window().click("friends-close");
     },
     open, the_channel},
    {"closed a conversation with an unfinished whisper",
     [](auto& game) {
         // "and" stays in the whisper input, so `closing_resumes` is false: the panel closes, but
         // the composer remains paused. The next line could be the rest of the whisper and must
         // not reach the channel.
         game.open_kestrel();
         game.window().type("and");
         game.window().key("escape");
     },
     press_enter, "nobody"},
    {"glanced at the settings in an unfinished whisper",
     [](auto& game) {
         game.open_kestrel();
         game.window().type("and");
         // The settings take the place of the friends panel, so closing them can't resume the
         // composer. That is why the placeholder names both keys here and only Enter after the
         // Escape.
         overlays::open_settings(game.view());
         game.pause();
         EXPECT_EQ(game.composer(), press_both);
         game.window().key("escape");
     },
     press_enter, "nobody"},
    {"opened a conversation and clicked beside it",
     [](auto& game) {
         // Unlike the friends list alone, a conversation closed by a click beside it leaves the
         // composer paused.
         game.open_kestrel();
         game.window().click({300, 300});
     },
     press_enter, "nobody"},
    {"clicked a member", [](auto& game) { game.click_ilka(); }, press_enter, "nobody"},
    {"typed on over the settings",
     [](auto& game) {
         // Typing over the settings closes them and goes on with the same line. They show no
         // people, so `focus_input_for` doesn't pause the composer.
         game.window().type("half ");
         overlays::open_settings(game.view());
         game.pause();
         game.window().type("a line");
         EXPECT_EQ(game.composer(), "half a line");
         game.enter_line("");
     },
     open, the_channel},
    {"glanced at the account menu in mid-line and moved the pointer over the members",
     [](auto& game) {
         game.window().type("half ");
         game.click({"account", "scr-account", "wc3-account-plaque"});
         game.window().key("escape");
         game.pause();
         // Only the pointer moves to the members here. That must not turn the rest of a begun line
         // into a filter.
         PerProduct<toolkit::Id> const headers{"roster-header", "scr-roster-header", "wc3-roster-header"};
         game.window().hover(headers[index_of(game.game)]);
         game.window().type("a line");
         EXPECT_EQ(game.composer(), "half a line");
         game.enter_line("");
     },
     open, the_channel},
    {"typed on over the friends",
     [](auto& game) {
         // The friends panel shows people, but the composer isn't empty, so `focus_input_for`
         // closes the panel without pausing. Otherwise Enter would put "half a line" away.
         game.window().type("half ");
         game.click_friends();
         game.window().type("a line");
         EXPECT_EQ(game.composer(), "half a line");
         game.enter_line("");
     },
     open, the_channel},
    {"clicked elsewhere before Enter",
     [](auto& game) {
         game.window().type("a line");
         game.window().click({300, 300});
         game.enter_line("");
     },
     open, the_channel},
    {"clicked a member, typed a line and clicked elsewhere before Enter",
     [](auto& game) {
         // The click on Ilka pauses an empty composer, and the click elsewhere doesn't resume it.
         // On Enter, `submit_line` therefore puts "psst" away instead of sending it to the
         // channel.
         game.click_ilka();
         game.window().move({300, 300});
         game.window().type("psst");
         game.window().click({300, 300});
         game.enter_line("");
     },
     press_enter, "nobody"},
    {"filtered the members and pressed Enter",
     [](auto& game) {
         game.click({"roster-header", "scr-roster-header", "wc3-roster-header"});
         game.enter_line("il");
     },
     open, the_channel},
    {"typed a line over the members and pressed Enter",
     [](auto& game) {
         // The pointer is still over the members while typing. Unlike "il" in the row above, which
         // fits Ilka's name, "hello" must show up as not sent rather than vanish in the filter.
         game.click({"roster-header", "scr-roster-header", "wc3-roster-header"});
         game.enter_line("hello");
         EXPECT_TRUE(game.window().shows("Not sent: hello"));
     },
     press_enter, "nobody"},
    {"opened and closed a conversation with half a line in the composer",
     [](auto& game) {
         // A line begun for the channel survives a look at a conversation, and Enter sends it
         // there.
         game.window().type("half of it ");
         game.open_kestrel();
         game.window().key("escape");
         EXPECT_EQ(game.composer(), "half of it ");
         game.enter_line("");
     },
     open, the_channel},
    {"said a word with a slash in it", [](auto& game) { EXPECT_EQ(game.reader_of("y/w"), game.channel()); }, open,
     the_channel},
};

// These acts use StarCraft II's own events and commands, such as invitations, failed joins and the
// party command, so the tests run them only in that game.
Act const acts_in_starcraft2[] = {
    {"said text after a lone slash", [](auto& game) { EXPECT_EQ(game.reader_of("/ text"), "General"); }, open,
     the_channel},
    {"clicked + twice in mid-line and pressed Escape",
     [](auto& game) {
         // The first click makes "half a line" the draft and puts "/join " into the composer. At
         // the second, `put_line_away` drops the bare command without a report, and the draft is
         // kept. Escape then calls for `cancel_join`, which restores the draft.
         game.window().type("half a line");
         game.window().click("add-channel");
         game.window().click("add-channel");
         EXPECT_FALSE(game.window().shows("Not sent: /join"));
         game.window().key("escape");
         EXPECT_EQ(game.composer(), "half a line");
         game.enter_line("");
     },
     open, the_channel},
    {"accepted an invitation in mid-line",
     [](auto& game) {
         // The invitation is accepted between the two halves of a line, which must neither clear
         // the composer nor redirect it.
         game.client->chat(sc2::chat::ClubInvitation{.club_id = 70});
         game.window().type("half ");
         game.pause();
         game.window().click({"invitation-accept", 1});
         game.window().type("a line");
         EXPECT_EQ(game.composer(), "half a line");
         game.enter_line("");
     },
     open, the_channel},
    {"entered an unknown command", [](auto& game) { game.enter_line("/me waves"); }, press_enter, "nobody"},
    {"pressed Escape twice in a whisper command before Enter",
     [](auto& game) {
         // `cancel_join` clears only a bare "/join ", so both Escapes leave this command in the
         // composer and Enter still sends the whisper.
         game.window().type("/w Kestrel see you");
         game.window().key("escape");
         game.window().key("escape");
         game.enter_line("");
     },
     press_escape, "Kestrel#3749"},
    {"entered the party command without a party", [](auto& game) { game.enter_line("/p"); }, press_enter, "nobody"},
    {"whispered to the beginning of a friend's name", [](auto& game) { game.enter_line("/w kes hi"); }, press_escape,
     "Kestrel#3749"},
    {"failed to join a channel",
     [](auto& game) {
         // Den can't receive "hello" before it has been joined, so `submit_line` reports the line
         // and keeps it selected. After the failure, Escape closes Den's tab and the first report
         // with it. There is no draft for a closed tab, so `put_line_away` doesn't treat the line
         // as already reported and reports it again in the channel that comes into view.
         game.enter_line("/join Den");
         game.enter_line("hello");
         game.client->chat(sc2::chat::JoinFailed{ConversationKey::Private{"Den"}, 10000});
         game.pause();
         game.window().key("escape");
         game.pause();
         EXPECT_TRUE(game.window().shows("Not sent to Den: hello")) << "although the tab with the first report is gone";
     },
     press_enter, "nobody"},
};

// Covers a user who ignores the placeholder: the next line must reach the expected reader and
// nobody else.
TEST(Typing, ReachesTheAudienceThatTheUserPicked)
{
    auto const check = [](ProductKind kind, Act const& c) {
        SCOPED_TRACE(std::string(display_name(kind)) + ", " + c.name);
        GameWindow const game(kind);
        // Each act gets a new window, so no act can influence another.
        c.act(game);
        game.pause();
        // An act may leave the pointer over the members, where the next line would be a filter.
        // The second test leaves it there, since the placeholder must be right in that case too.
        game.window().move({300, 300});
        // Read before `reader_of`, which sends a line and may change the placeholder.
        auto const said = game.composer();
        EXPECT_EQ(said, c.composer);
        EXPECT_EQ(game.reader_of("whoever reads"), c.reader == the_channel ? game.channel() : c.reader);
    };
    for (auto const kind : all_products)
        for (auto const& c : acts_in_every_game)
            check(kind, c);
    for (auto const& c : acts_in_starcraft2)
        check(StarCraft2, c);
}

// Covers a user who obeys: after the keys that the placeholder names, in that order, a line must
// reach the channel in view.
TEST(Typing, ReachesTheChannelAfterTheKeysNamedInThePlaceholder)
{
    auto const check = [](ProductKind kind, Act const& c) {
        SCOPED_TRACE(std::string(display_name(kind)) + ", " + c.name);
        GameWindow const game(kind);
        c.act(game);
        game.pause();
        auto const said = game.composer();
        // True for `press_escape` and `press_both`. Escape comes first because `press_both` names
        // it first.
        if (said.find("Escape") != said.npos)
            game.window().key("escape");
        // Searching for "Enter" wouldn't do, because `open` contains it as well, and Enter needn't
        // be pressed then.
        if (said == press_enter || said == press_both)
            game.window().key("enter");
        game.pause();
        EXPECT_EQ(game.composer(), open);
        EXPECT_EQ(game.reader_of("hello, all"), game.channel());
    };
    for (auto const kind : all_products)
        for (auto const& c : acts_in_every_game)
            check(kind, c);
    for (auto const& c : acts_in_starcraft2)
        check(StarCraft2, c);
}

TEST(Typing, ShowsThatALineWasNotSentEvenWhileReadingBack)
{
    for (auto const kind : {StarCraft2, Remastered, Warcraft3}) {
        SCOPED_TRACE(display_name(kind));
        GameWindow const game(kind);
        // Enough lines that the newest, "old 99", is out of view after scrolling back.
        for (int line = 0; line < 100; ++line)
            show_status_line(game.view(), kind, fmt::format("old {}", line));
        game.window().frame();
        game.window().wheel({300, 300}, -900);
        EXPECT_FALSE(game.window().shows("old 99"));
        game.click_ilka();
        // The click on Ilka has paused the composer, so "hello" is reported. The report must
        // scroll the transcript to its end although the user was reading older lines.
        EXPECT_EQ(game.reader_of("hello"), "nobody");
        EXPECT_TRUE(game.window().shows("Not sent: hello"));

        game.window().wheel({300, 300}, -900);
        // Holding the button starts a text selection. `Transcript::settle` waits for its end
        // before it scrolls, so "news" may not move the text under the pointer until the release.
        game.window().press({300, 300});
        show_status_line(game.view(), kind, "news");
        game.window().frame();
        EXPECT_FALSE(game.window().shows("Not sent: hello")) << "the text stands still until the release";
        game.window().release({300, 300});
        EXPECT_TRUE(game.window().shows("news"));
    }
}

TEST(Typing, SkipsTheRestOfTheAnimationThatEntersAGame)
{
    ScriptedClient client;
    client.connect({"S2", "S1", "W3"});
    client.window().advance(3s);
    client.window().click({"game-card", index_of(StarCraft2)});
    client.window().advance(500ms);
    // The shell must not be visible yet, or the test would type after the animation and prove
    // nothing.
    ASSERT_FALSE(client.view().shell_shown());

    client.window().type("3v3 anybody"); // The games list has a key "3", too.
    client.window().key("enter");
    // The whole line must arrive, including the first "3", which was typed during the animation.
    EXPECT_EQ(client.worker().take<SessionCommand::SendChat>().at(0).text, "3v3 anybody");
}

TEST(Typing, OnTheGamesListReachesNobody)
{
    ScriptedClient client;
    client.connect();
    client.window().advance(3s);
    // The list swallows "/w" and the space, so only "Ilka my secret" reaches the composer. It now
    // looks like a chat line, and sending it would show a private message to all of General.
    client.window().type("/w Ilka my secret"); // The first space enters StarCraft II.
    client.window().key("enter");
    EXPECT_TRUE(client.worker().take<SessionCommand::SendChat>().empty());
    client.window().advance(1s);
    // The line is reported under the channel's name, and the composer stays paused until the user
    // presses Enter.
    EXPECT_TRUE(client.window().shows("Not sent to General: Ilka my secret"));
    EXPECT_TRUE(client.window().shows(press_enter));
}

TEST(Typing, KeepsALineUntilItsChannelHasBeenJoined)
{
    GameWindow const game(Remastered);
    game.enter_line("/join Den");
    // The user has picked Den, but the channel isn't there yet, so `submit_line` reports the line
    // and leaves it selected in the composer.
    EXPECT_EQ(game.reader_of("hello"), "nobody");
    auto& remastered = dynamic_cast<ScriptedRemastered&>(*game.client);
    // Den now comes into view. `is_awaited` recognises it by its name, ignoring case, so the
    // composer keeps its line and the next Enter sends it.
    remastered.hear_members({remastered.member("Mira")}, 7, "Den");
    game.pause();
    EXPECT_EQ(game.composer(), "hello");
    game.window().key("enter");
    EXPECT_EQ(game.client->worker(Remastered).take<SessionCommand::SendChat>().at(0).audience.name, "Den");
}

TEST(Typing, ALineBegunWhileTheGameConnectsIsForTheFirstChannel)
{
    ScriptedClient client;
    client.connect({"S2", "S1"});
    client.enter(Remastered);
    // No channel exists yet, so the picked audience has neither a key nor a name. `is_awaited`
    // then accepts whichever channel comes first, and the line is continued instead of being put
    // away.
    client.window().type("hello");
    client.report(ClientEvent::Stage{ConnectionStage::Done}, Remastered);
    client.report(ClientEvent::ScrChannel{{.id = 7, .name = "Lobby", .members = {ScriptedRemastered::member("Mira")}}},
                  Remastered);
    client.window().advance(1s);
    client.window().type(", all");
    client.window().key("enter");
    EXPECT_EQ(client.worker(Remastered).take<SessionCommand::SendChat>().at(0).text, "hello, all");
}

/// Simulates an event that changes the channel in view: a reconnect, a removal from a channel, or a late join.
void disturb(GameWindow const& game, std::uint64_t event, int number)
{
    // The test passes numbers from 1 to 60, which fit into eight bits, so each number gives a
    // different id.
    auto const id = static_cast<std::uint8_t>(number);
    auto const name = "Room " + std::to_string(number);
    if (auto* const remastered = dynamic_cast<ScriptedRemastered*>(game.client.get())) {
        // Any event other than 0 enters another room here, because this client simulates no
        // removal.
        if (event == 0)
            remastered->sign_in();
        else
            remastered->hear_members({remastered->member("Mira")}, id, name);
    } else if (auto* const reforged = dynamic_cast<ScriptedReforged*>(game.client.get())) {
        // Event 1 leaves the channel in view and event 2 enters a new one.
        if (event == 0)
            reforged->sign_in();
        else if (event == 1)
            reforged->hear_of(wc3::Wc3Activity::ChannelLeft{reforged->state().tabs.shown()->slot.value_or(0)});
        else
            reforged->hear_of(wc3::Wc3Activity::ChannelEntered{name, 1, id});
    } else if (event == 0) {
        // Read before the reconnect, so that the channel confirmed afterwards is the one that was
        // selected before it.
        auto const key = game.client->selected_tab().key;
        game.client->connect();
        game.client->confirm_join(key, id);
    } else {
        // Events 1 and 2 both remove the user from the selected channel here. New rooms come from
        // the test's own loop.
        game.client->chat(sc2::chat::RemovedFromChannel{{}, game.client->selected_tab().channel_slot.value_or(0)});
        game.window().key("escape");
    }
    game.pause();
}

// Plays random rounds in which the channel in view may change in mid-line. A line may remain
// unsent, but one that is sent must arrive whole in the channel where it was begun.
TEST(Typing, SendsLinesOnlyToTheChannelInWhichTheyWereBegun)
{
    for (auto const kind : all_products) {
        SCOPED_TRACE(display_name(kind));
        GameWindow const game(kind);
        // The fixed seed repeats the same random choices in each run, so a failure can be
        // reproduced.
        SeededRandom random(1);
        int sent_lines = 0;
        for (int number = 1; number <= 60; ++number) {
            // In StarCraft II, `disturb` only takes channels away or reconnects. Rounds 1, 5, 9
            // and so on up to 57 therefore open 15 new rooms.
            if (kind == StarCraft2 && number % 4 == 1) {
                ConversationKey const room = ConversationKey::Private{"Room " + std::to_string(number)};
                open_conversation(game.view(), room);
                game.client->confirm_join(room, static_cast<std::uint8_t>(number));
                game.pause();
            }
            // In about two of three rounds, a paused composer is resumed. In the others, the line
            // is typed into the paused composer and must not be sent.
            if (random.below(3) > 0 && game.composer() == press_enter)
                game.window().key("enter");

            // Noted before the disturbance, since the line belongs to the channel in view when
            // typing begins. Channel and number make each line unique, so one left over from an
            // earlier round would be noticed.
            auto const channel = game.channel();
            auto const line = fmt::format("{}, line {}", channel, number);
            game.window().key("ctrl-a"); // The new line replaces a draft.
            auto const typed_before = 1 + random.below(line.size() - 1);
            game.window().type(line.substr(0, typed_before));
            if (random.below(2) == 0)
                disturb(game, random.below(3), number);
            game.enter_line(line.substr(typed_before));

            for (auto const& sent : game.client->worker(kind).take<SessionCommand::SendChat>()) {
                EXPECT_EQ(sent.text, line);
                EXPECT_EQ(sent.audience.name, channel);
                ++sent_lines;
                // About a third of the sent lines are refused afterwards, so later rounds also run
                // with what a refusal leaves behind.
                if (random.below(3) == 0)
                    game.chat(ClientEvent::LineRefused{sent.text, sent.audience}, kind);
            }
        }
        // Without this, the test would also pass if no line were ever sent.
        EXPECT_GT(sent_lines, 10);
    }
}

} // namespace
} // namespace app
