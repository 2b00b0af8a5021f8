/*
 * Tests the way into the client and the games list: signing in, staying signed in, reconnecting,
 * and the window's own buttons. The tests restart the client or stop the realm in between, and
 * tell from files, window titles and trace lines what has happened. The number given to
 * `await_connection` counts the connections since the client started, so each further reconnect in
 * a test waits for a higher one.
 */
#include "client/testing/running_client.h"
#include "system/files.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

// Positions on the games list, in a window of the initial size.
constexpr Point menu_button{50, 17};
constexpr Point first_menu_item{80, 72};
constexpr Point refresh_button{800, 17};
constexpr Point sign_out_button{988, 17};
constexpr Point minimise_button{1065, 17};
constexpr Point maximise_button{1111, 17};
constexpr Point close_button{1157, 17};
constexpr Point only_card{590, 400};
constexpr Point first_of_three_cards{270, 400};

TEST(RealClient, RemembersASignInUntilTheUserSignsOut)
{
    RunningClient client;
    auto& display = client.display();
    auto const credential = client.user_folder() / "web-credentials-S2.bin";

    client.sign_in("Mira");
    EXPECT_TRUE(files::exists(credential));
    VirtualDisplay::wait_for("the page to close", [&] { return !display.shows(RunningClient::sign_in_title); });

    client.restart();
    // Nobody signs in here, so a connection without the sign-in page proves that the stored
    // credential was used.
    client.await_connection();
    EXPECT_FALSE(display.shows(RunningClient::sign_in_title));

    // Without the stored credential, the cookies of the sign-in page still sign the user in. Signing out ends that,
    // even while the realm is unreachable.
    must(files::remove(credential));
    client.restart();
    client.await_connection();
    client.kill_realm();
    // The click comes before the check, so at least one is made even if the credential is already
    // gone.
    VirtualDisplay::wait_for("the sign-out", [&] {
        display.click(client.window(), sign_out_button, 2);
        return !files::exists(credential);
    });
    client.start_realm();
    client.restart();
    // If the cookies had survived the sign-out, Mira would be signed in again and there would be
    // no page on which to sign in as Tobin.
    client.sign_in("Tobin");
    EXPECT_TRUE(files::exists(credential));
}

TEST(RealClient, SignsInWithAnInputMethodThatHandlesEveryKey)
{
    // There is nothing more to check: the sign-in succeeds only if the typed name gets through the
    // input method.
    RunningClient client({}, RunningClient::Protocol::X11, RunningClient::InputMethod::Hangul);
    client.sign_in("Mira");
}

TEST(RealClient, ClicksOnAGameOrOnRefreshReconnect)
{
    RunningClient client;
    auto& display = client.display();

    // Closing the sign-in page counts as a failed connection.
    client.sign_in_page();
    display.key("alt+F4");
    VirtualDisplay::wait_for("the page to close", [&] { return !display.shows(RunningClient::sign_in_title); });
    // The failed attempt has to be over before the click on the card, which is meant to start a
    // new one.
    client.await_trace("was cancelled");
    display.click(client.window(), only_card);
    client.sign_in("Mira");

    client.kill_realm();
    // Waits for the second such line, since the cancelled sign-in has already ended one
    // connection.
    client.await_trace("[S2] connection ended", 2);
    client.start_realm();
    // The list had a single card in the middle before the sign-in. Now it has three, so the first
    // is further left, at x = 270 instead of 590.
    display.click(client.window(), first_of_three_cards);
    client.await_connection(2);

    display.click(client.window(), refresh_button);
    client.await_connection(3);
}

TEST(RealClient, MenuAndDockOpenTheAboutBoxAndButtonsControlTheWindow)
{
    RunningClient client(Environment::Variables{{"OMBRIVANTEL_PREVIEW_PICKER", "1"}});
    auto& display = client.display();
    auto const main = client.window();
    // Looks for the box before pressing Return, so that the key doesn't go to another window.
    auto const dismiss = [&](std::string_view title) {
        display.window(title);
        display.key("Return");
        VirtualDisplay::wait_for("the box to close", [&] { return !display.shows(title); });
    };

    display.click(main, menu_button);
    display.click(main, first_menu_item);
    dismiss("About Ombrivantel");

    display.click(client.window(), minimise_button);
    VirtualDisplay::wait_for("the window to go", [&] { return !display.shows("Ombrivantel"); });
    // This second process only passes the action on and ends with 0. The window that comes back
    // belongs to the first one.
    EXPECT_EQ(must(client.launch({"--dock-action", "2"}).wait(VirtualDisplay::patience)), 0);
    VirtualDisplay::wait_for("the window to come back", [&] { return display.shows("Ombrivantel"); });
    EXPECT_EQ(must(client.launch({"--dock-action", "0"}).wait(VirtualDisplay::patience)), 0);
    dismiss("About Ombrivantel");

    // Taken before maximising, because the position of the close button is worked out from the
    // growth in width.
    auto const first_width = display.bounds(main).w;
    display.click(client.window(), maximise_button);
    VirtualDisplay::wait_for("the window to grow", [&] { return display.bounds(main).w > first_width; });
    VirtualDisplay::wait_for("the client to end", [&] {
        // The close button keeps its distance from the right edge: if the window grows by 700, it
        // is at x = 1157 + 700 = 1857. Once the window is gone there is nothing to click, and only
        // the wait for the process remains.
        if (display.shows("Ombrivantel"))
            display.click(main, {close_button.x + display.bounds(main).w - first_width, close_button.y});
        return client.process().wait(30s).has_value();
    });
    // The process has already ended, so waiting for no time at all is enough to get its status.
    EXPECT_EQ(must(client.process().wait(0s)), 0);
}

} // namespace
} // namespace client
