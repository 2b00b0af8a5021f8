/*
 * Plays user sessions in a test window whose time moves by `advance`, with a scripted client for
 * connected games or a preview client without sessions. The tests follow the way from the games
 * list through the entering phase and the curtain into a shell and back, and they press the menu,
 * refresh and sign-out buttons. Elements are found by id, so the names used here must match those
 * that the renderers assign.
 */
#include "app/root/root.h"

#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using Mode = GamesScreenMode;

constexpr auto games_list = "ombrivantel-games";
constexpr auto sc2_shell = "ombrivantel";
constexpr auto curtain = "games-curtain";

// Lets the opening reveal run for its full length, so that a test starts after it.
toolkit::TestWindow& revealed_window(TestClient& client)
{
    client.window().advance(Mode::Reveal::length);
    return client.window();
}

TEST(Root, EnteringFadesInTheGameAndTheGamesListCanReturn)
{
    ScriptedClient client;
    auto& window = revealed_window(client);
    EXPECT_TRUE(window.shows("SYNCING"));
    client.connect();
    EXPECT_EQ(window.read("picker-account").substr(0, 5), "Mira ");
    EXPECT_THAT(window.read({"game-card", 0}), testing::HasSubstr("→ General | · 2 online"));

    window.click({"game-card", 0});
    // One millisecond before the end the list is still drawn; the next one replaces it with the
    // shell and the curtain.
    window.advance(Mode::Entering::length - 1ms);
    EXPECT_TRUE(window.has(games_list) && window.shows("ENTERING"));
    window.advance(1ms);
    EXPECT_TRUE(window.has(sc2_shell) && window.has(curtain));
    EXPECT_FALSE(window.has(games_list));
    // The curtain lasts 1200 ms from here: it is still there after 1199 and gone one later.
    window.advance(1199ms);
    EXPECT_TRUE(window.has(curtain));
    window.advance(1ms);
    EXPECT_FALSE(window.has(curtain));

    client.say("hello");
    client.view().games.return_to_list(client.view().now());
    window.advance(3s);
    // The list has to come to rest, requesting no more frames, and still react to a key.
    EXPECT_FALSE(window.wants_frame());
    window.key("1");
    EXPECT_TRUE(client.view().games.mode.is<Mode::Entering>());
}

TEST(Root, ClicksOnTheShellDoNotReachTheCurtainsTitleBar)
{
    ScriptedClient client;
    client.connect();
    auto& window = revealed_window(client);
    window.key("enter");
    // Now the shell is shown while the curtain has just begun its 1200 ms. None of the clicks
    // below may arm the sign-out, start a refresh or open the menu.
    window.advance(Mode::Entering::length);
    window.click("picker-sign-out");
    window.click("picker-refresh");
    toolkit::set_menus({{"Ombrivantel", {{"About Ombrivantel", "about"}}}});
    window.click("picker-menu");
    EXPECT_FALSE(window.shows("About Ombrivantel"));
    EXPECT_FALSE(client.view().games.sign_out_armed_at);
    EXPECT_FALSE(client.view().games.refresh_started_at);
}

TEST(Root, MenuButtonPerformsApplicationActions)
{
    ScriptedClient client;
    int performed = 0;
    toolkit::set_menus({{"Ombrivantel", {{"About Ombrivantel", "about"}}}});
    toolkit::on_action("about", [count = &performed] { ++*count; });
    client.window().click("picker-menu");
    client.window().click_text("About Ombrivantel");
    EXPECT_EQ(performed, 1);
}

TEST(Root, SecondPressOnSignOutSignsOut)
{
    ScriptedClient client;
    client.connect();
    auto& window = revealed_window(client);
    window.click("picker-sign-out");
    // The first press merely stores its time in `sign_out_armed_at`, so the worker has received no
    // command yet.
    EXPECT_THAT(client.worker().take<SessionCommand::SignOut>(), testing::IsEmpty());
    window.click("picker-sign-out");
    EXPECT_EQ(client.worker().take<SessionCommand::SignOut>().size(), 1);
    // `sign_out` has emptied `view.account` by now, but `press_sign_out` kept the name in
    // `games.severing`.
    EXPECT_THAT(window.read("picker-account"), testing::StartsWith("Mira"));
}

TEST(Root, PreviewEntersAGameWithoutASession)
{
    // A preview starts no workers, so entering a game must not depend on a connection.
    PreviewClient client("OMBRIVANTEL_PREVIEW_PICKER");
    auto& window = revealed_window(client);
    window.key("3");
    window.advance(Mode::Entering::length - 1ms);
    EXPECT_THAT(window.read("games-entering"), testing::HasSubstr("Warcraft III: Reforged"));
    window.advance(1ms);
    EXPECT_FALSE(window.has(games_list));
    EXPECT_EQ(window.read("wc3-account-plaque"), "Adventurer | Battle.net");
}

TEST(Root, APreviewCanEnterTheSelectedGameByItself)
{
    PreviewClient client("OMBRIVANTEL_PREVIEW_PICKER", {{"OMBRIVANTEL_PREVIEW_ENTER", ""}});
    client.view().active_product = ProductKind::Warcraft3;
    auto const& window = client.window();
    client.advance(4s); // Without user input, only frames that the client requests are drawn.
    EXPECT_TRUE(window.has(sc2_shell));
}

TEST(Root, FailedRefreshDoesNotShowUpToDate)
{
    ScriptedClient client;
    client.connect();
    auto& window = revealed_window(client);
    // The reference for both comparisons: the text differs while the refresh runs, and a failure
    // must bring this one back instead of reporting success.
    auto const at_rest = window.read("picker-refresh");
    window.click("picker-refresh");
    EXPECT_NE(window.read("picker-refresh"), at_rest);
    client.report(session::ClientEvent::Failed{"no way"});
    EXPECT_EQ(window.read("picker-refresh"), at_rest);
}

} // namespace
} // namespace app
