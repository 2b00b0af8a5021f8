/*
 * Opens the account menu in a scripted, connected client and checks its text, the ways to close it
 * and where its two buttons lead. Time is advanced by hand, so the checks can look into the middle
 * of a fade.
 */
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

class AccountMenus : public testing::Test, public ScriptedClient {
protected:
    AccountMenus()
    {
        connect();
        enter();
    }

    void open_menu()
    {
        window().click("account");
        advance(200ms);
    }
};

TEST_F(AccountMenus, ShowNameAndPresenceAndCloseOnEscapeOrOutsideClicks)
{
    open_menu();
    EXPECT_EQ(window().read("account-menu"), "Mira | Online · General | SETTINGS | GAMES LIST");
    // A click on the card itself must not reach the cover and close the menu.
    window().click_text("Online · General");
    advance(200ms);
    window().key("escape");
    advance(100ms);
    // A second Escape during the fade must not restart it: the menu is gone 150 ms after the
    // first.
    window().key("escape");
    EXPECT_TRUE(window().has("account-menu"));
    advance(50ms);
    EXPECT_FALSE(window().has("account-menu"));

    for (auto const* beside : {"account", "composer"}) {
        open_menu();
        window().click(beside);
        advance(200ms);
        EXPECT_FALSE(window().has("account-menu")) << beside;
    }
}

TEST_F(AccountMenus, OpenTheSettingsAndTheGamesList)
{
    open_menu();
    window().click("account-settings");
    advance(1s);
    EXPECT_TRUE(window().has("settings-modal"));
    window().click("settings-close");
    open_menu(); // The settings are still fading out.
    EXPECT_TRUE(window().has("account-menu"));
    window().key("escape");
    advance(200ms);

    window().click("composer");
    window().type("a draft");
    open_menu();
    window().click("account-games-list");
    EXPECT_TRUE(window().has("games-only"));
    EXPECT_FALSE(window().has("account-menu"));

    advance(2s);
    // Enter leads back from the games list to the game, where the draft must still be in the
    // composer for "!" to be added to it.
    window().key("enter");
    advance(3s);
    say("!");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).text, "a draft!");
}

} // namespace
} // namespace app
