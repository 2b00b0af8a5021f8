/*
 * Checks what reaches the page of a live link, by saying lines in a realm client and reading the
 * page back through `WatchedService`. The fixture connects, switches the link on in the settings
 * and copies it to the clipboard, which `published` then uses to find the page. So
 * `switch_on_and_copy` must run before `published`, and a later copy points it at another page.
 */
#include "app/application/actions.h"
#include "app/sessions/connection.h"
#include "app/testing/realm_client.h"
#include "app/uplink/identity.h"
#include "app/uplink/testing/watched_service.h"

#include <gmock/gmock.h>

namespace app {
namespace {

struct LiveLink : testing::Test, RealmClient {
    void connect_and_enter()
    {
        install_window_actions(window().window(), view());
        await_connection();
        enter();
    }

    void in_live_settings(std::function<void()> const& act)
    {
        constexpr std::size_t switches_page = 3;
        window().key("ctrl-,");
        advance(500ms);
        window().click({"settings-page", switches_page});
        advance(300ms);
        act();
        window().key("escape");
        advance(300ms);
    }

    /// Returns the link, which the test copies to the clipboard.
    std::string switch_on_and_copy()
    {
        in_live_settings([&] {
            window().click("settings-live-row");
            // Waits until the endpoint is on screen, so that the copy click doesn't come before
            // there is a link.
            await_text(realm->live().endpoint());
            window().click("live-copy");
        });
        return desktop().clipboard;
    }

    bool published(std::string_view text)
    {
        return WatchedService::page(desktop().clipboard).find(text) != std::string::npos;
    }
};

TEST_F(LiveLink, KeepsItsPageAfterARestartAndStopsWhenSwitchedOff)
{
    install_application_actions();
    connect_and_enter();
    switch_on_and_copy();
    say("for all to read");
    await("the line on the page", [&] { return published("Mira: for all to read"); });

    restart();
    // Checked before the client connects again, so the link has to come from what was stored
    // before the restart.
    EXPECT_EQ(view().live_link->link_url(), desktop().clipboard);
    connect_and_enter();
    resident_says("Kestrel", "welcome back");
    await("the line on the same page", [&] { return published("Kestrel: welcome back"); });

    in_live_settings([&] { window().click("settings-live-row"); });
    resident_says("Kestrel", "between us");
    // Makes sure that the line has reached the chat; its absence from the page would prove nothing
    // otherwise.
    await_text("between us");
    restart();
    EXPECT_FALSE(published("between us"));
}

TEST_F(LiveLink, SignOutSwitchesLiveOffAndTheNextAccountGetsANewPage)
{
    install_application_actions();
    connect_and_enter();
    auto const link = switch_on_and_copy();
    user_name = "Rhea";
    // The first press arms the sign-out, the second performs it.
    press_sign_out(view());
    press_sign_out(view());
    EXPECT_FALSE(view().preferences.load_settings().live_uplink_enabled);
    EXPECT_FALSE(load_feed_identity(view().surroundings.data_folder));

    connect_and_enter();
    // Said while live is off, so it must appear in the chat but not on the page that is switched
    // on afterwards.
    say("mine alone");
    await_text("Rhea: mine alone");
    // This also switches live on for the new account and replaces the clipboard, so `published`
    // reads the new page from here on. The old page is read through `link`.
    EXPECT_NE(switch_on_and_copy(), link);
    say("for all to read");
    await("the line on the new page", [&] { return published("Rhea: for all to read"); });
    EXPECT_FALSE(published("mine alone"));
    EXPECT_EQ(WatchedService::page(link).find("Rhea"), std::string::npos);
}

} // namespace
} // namespace app
