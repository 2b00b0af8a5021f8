/*
 * Drives the client through its window against a test realm and checks both sides: what the window
 * shows and who is in which channel on the realm. The fixture is itself the client, and it is
 * connected before a test body begins. Tests act by clicks, keys and typed commands, wait for a
 * condition wherever the realm has to answer, and advance the time to get past animations. Several
 * of them restart the client or change the user to see what is kept.
 */
#include "app/sessions/connection.h"
#include "app/testing/realm_client.h"
#include "system/files.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using toolkit::Id;
using Key = ConversationKey;

// The constructor waits for the connection, so each test begins signed in but still on the games
// list. Tests that need the chat call `enter` or click the card.
struct AgainstTheRealm : testing::Test, RealmClient {
    AgainstTheRealm() { await_connection(); }

    static Id card() { return {"game-card", index_of(ProductKind::StarCraft2)}; }
    // Translates a position in the tab bar into the tab's lasting id. After a drag, the same
    // position can name another tab.
    Id tab(std::size_t position) { return {"channel-tab", sc2_ui().tabs.open.at(position).tab_id}; }

    void let_the_games_list_appear() { window().advance(1500ms); }

    // The next user's name is set before the sign-out, because the sign-in that follows uses it.
    // Signing out takes two presses.
    void sign_out_for(std::string const& next_user)
    {
        user_name = next_user;
        press_sign_out(view());
        press_sign_out(view());
        await_connection();
        enter();
    }

    // Waits for the connection and then lets 400 ms pass, so that the next step finds the tab in
    // its final place.
    void join(std::string const& typed)
    {
        say("/join " + typed);
        await_connection();
        advance(400ms);
    }
};

TEST_F(AgainstTheRealm, EntersAGameChatsOpensALinkAndCopiesText)
{
    let_the_games_list_appear();
    EXPECT_THAT(window().read(card()), HasSubstr("General"));
    window().click(card());
    advance(2500ms);

    window().key("enter");
    window().type("good evening");
    window().key("enter");
    await_text("Mira: good evening");
    resident_says("Kestrel", "see https://example.org/maps tonight");
    await_text("tonight");

    window().click_text("https://example.org/maps");
    EXPECT_THAT(desktop().opened_addresses, ElementsAre("https://example.org/maps"));

    auto const from = window().text_bounds("good evening");
    auto const to = window().text_bounds("see ");
    // Starts one pixel inside the first message and ends one pixel before the end of "see ", so
    // the selection spans two messages and stops short of the link. The copied text must include
    // the second speaker's name but not the address.
    window().drag({from.x + 1, from.center().y}, {to.x + to.w - 1, to.center().y});
    window().hover("composer");
    window().key("ctrl-c");
    EXPECT_THAT(desktop().clipboard, testing::MatchesRegex("good evening\n.*Kestrel: see "));
}

TEST_F(AgainstTheRealm, TabsAreJoinedSwitchedDraggedClosedAndRestored)
{
    enter();
    join("strat");
    join("Den");
    resident_says("Kestrel", "over here");
    // General is in the background after two joins, so a line there must mark its tab as unread.
    await("the unread mark", [this] { return sc2_ui().tabs.open[0].unread; });
    window().click(tab(0));
    await_text("over here");

    // The bar holds General, Strategy and Den. Dropping the third tab 10 pixels into the first
    // puts Den in front, while the selection stays with General.
    window().drag(window().bounds(tab(2)).center(), {window().bounds(tab(0)).x + 10, 20});
    EXPECT_THAT(tab_titles(sc2_ui()), ElementsAre("Den", "General", "Strategy"));
    EXPECT_EQ(selected_tab().title, "General");

    window().click({"close-channel-tab", selected_tab().tab_id});
    // Closing must reach the realm before the restart, not just remove the tab from the window.
    await("the leave", [this] { return !is_in(user_name, Key::general()); });

    restart();
    await_connection();
    EXPECT_THAT(tab_titles(sc2_ui()), ElementsAre("Den", "Strategy"));
    // The restart signs in with the stored credential, so the count stays at the one sign-in from
    // the beginning.
    EXPECT_EQ(web_sign_ins, 1);
}

TEST_F(AgainstTheRealm, AFullChannelIsRefusedAndAGroupIsFoundByItsName)
{
    enter();
    say("/join Tournament Finals");
    await("the refusal", [this] { return view().warning_visible(); });
    EXPECT_THAT(view().warning_notice->message, testing::StartsWith("Could not join Tournament Finals: "));
    // Closing the notice is what removes the refused channel's tab, so the tabs are checked after
    // this.
    window().key("escape");
    advance(300ms);
    EXPECT_THAT(tab_titles(sc2_ui()), ElementsAre("General"));

    window().click("add-channel");
    window().type("cheese");
    await_text("Cheese Tasting Club");
}

TEST_F(AgainstTheRealm, WhispersReachAStrangerAndAFriend)
{
    enter();
    for (std::string const name : {"Brick", "Kestrel"}) {
        say("/w " + name + " psst");
        // Counts exactly one, so a whisper that is delivered twice fails as well.
        await("the whisper to " + name, [&] { return std::ranges::count(whispers(), name + ": psst") == 1; });
        window().key("escape");
        advance(300ms);
    }

    // Brick answers last, so that conversation is expected first in the list. Its two lines are
    // the whisper sent above and this answer.
    stage()->whisper(stage()->named("Brick"), stage()->named(user_name), "what?");
    auto const& social = view().sc2_session().social;
    await("the answer", [&] { return social.unread_total() > 0; });
    EXPECT_EQ(social.listed_conversations().at(0)->thread.size(), 2);
}

TEST_F(AgainstTheRealm, ReconnectingKeepsTabsTranscriptAndDraft)
{
    enter();
    join("Den");
    say("before");
    await_text("Mira: before");
    // Typed but not sent. The text must survive the lost connection and be continued below.
    window().type("a draft");

    realm->cut_connections();
    await("the notice", [this] { return view().warning_visible(); });
    window().click("disconnect-reconnect");
    await_connection();
    advance(400ms);

    // Adds to the draft that is still in the composer, so the realm receives both parts as one
    // line.
    say(", sent after");
    await_text("Mira: a draft, sent after");
    EXPECT_EQ(selected_tab().title, "Den");
    // Exactly once, since a reconnect must neither lose the old transcript nor repeat it.
    EXPECT_THAT(transcript_lines(selected_tab()), Contains("Mira: before").Times(1));
}

TEST_F(AgainstTheRealm, CardShowsWhyConnectingFailedAndAClickRetries)
{
    let_the_games_list_appear();
    // Destroys the realm altogether, so attempts to connect fail until `start_realm`.
    realm.reset();
    auto const& status = view().sc2_session().status;
    await("the failure", [&] { return status.error.has_value(); });
    advance(2s);
    EXPECT_EQ(view().games.card_states[0], ui::GameCardState::Unreachable);
    // Compares just the first 20 characters, which leaves the card free to trim the end of the
    // message.
    EXPECT_THAT(window().read(card()), HasSubstr(status.error->substr(0, 20)));

    start_realm();
    window().click(card());
    await_connection();
    // The retry must reuse the stored credential instead of asking for a web sign-in again.
    EXPECT_EQ(web_sign_ins, 1);
}

TEST_F(AgainstTheRealm, AnotherUserCanSignInAfterASignOut)
{
    resident_says("Kestrel", "for Mira's eyes");
    await("the line", [this] { return transcript_lines(selected_tab()).back().ends_with("eyes"); });
    let_the_games_list_appear();

    user_name = "Tobin";
    window().click("picker-sign-out");
    window().click("picker-sign-out");
    await_connection();
    EXPECT_THAT(view().account.name.value(), testing::StartsWith("Tobin#"));
    // Nothing the first user has read may be left in the next user's transcript.
    EXPECT_THAT(transcript_lines(selected_tab()), testing::Not(Contains(EndsWith("eyes"))));
}

// Public tabs such as Strategy are shared by all accounts on the computer, while private ones such
// as Den and Loft come back just for the account that joined them. The user changes twice by a
// sign-out and once by a missing credential.
TEST_F(AgainstTheRealm, PrivateChannelsAreRestoredPerAccount)
{
    auto const tabs = [this] { return tab_titles(sc2_ui()); };
    enter();
    join("Den");
    join("strat");

    sign_out_for("Tobin");
    EXPECT_THAT(tabs(), ElementsAre("General", "Strategy"));
    // The tab could be missing while the client still joined the channel, so the realm is asked as
    // well.
    EXPECT_FALSE(is_in("Tobin", Key::Private{"Den"}));
    join("Loft");
    restart();
    await_connection();
    EXPECT_THAT(tabs(), ElementsAre("General", "Strategy", "Loft"));

    enter();
    sign_out_for("Mira");
    // Den returns to its old place between General and Strategy instead of being added at the end.
    EXPECT_THAT(tabs(), ElementsAre("General", "Den", "Strategy"));
    EXPECT_TRUE(is_in("Mira", Key::Private{"Den"}));

    // The account can also change without a sign-out, when the stored credential is missing.
    ASSERT_TRUE(files::remove(*view().surroundings.data_folder / "web-credentials-S2.bin"));
    // With the credential gone, the restart needs a new web sign-in, which this name answers.
    // Tobin's tabs must replace Mira's although nobody signed out.
    user_name = "Tobin";
    restart();
    await_connection();
    EXPECT_THAT(tabs(), ElementsAre("General", "Strategy", "Loft"));
    EXPECT_FALSE(is_in("Tobin", Key::Private{"Den"}));
}

// Makes its own client, because the fixture's default one doesn't own every game. The other games
// must connect with credentials that the one sign-in has created.
TEST(OwningAllGames, OneWebSignInConnectsAllGames)
{
    RealmClient client({}, {all_products.begin(), all_products.end()});
    client.await_connection();
    client.window().advance(1500ms);
    client.await_text("Public Chat 1");
    EXPECT_THAT(client.window().read(Id{"game-card", index_of(ProductKind::Remastered)}),
                testing::ContainsRegex("Public Chat 1.* 28 online.*Mira"));
    client.await("Warcraft III", [&] { return client.view().session(ProductKind::Warcraft3).status.connected(); });
    EXPECT_EQ(client.web_sign_ins, 1);
}

} // namespace
} // namespace app
