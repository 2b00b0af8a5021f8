/*
 * Operates the real client on a virtual display, against a realm that the test itself controls.
 * Input goes in as clicks and keys at fixed positions. The effects are awaited wherever they show:
 * in the window, the realm, the client's trace, its stored preferences, or the file that a
 * scripted browser writes. Each wait has to succeed before the next input, because the client runs
 * on its own.
 */
#include "client/testing/game_window.h"
#include "realm/sc2/directory.h"
#include "realm/testing/quiet_realm.h"
#include "system/files.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;
using Key = sc2::ConversationKey;

// Positions in the StarCraft II window at its initial size.
constexpr Point on_the_last_line{400, 666};
// Valid only while a single tab is open.
constexpr Point add_after_one_tab{249, 26};
constexpr Point first_tab{130, 26};
constexpr Point second_tab{310, 26};
constexpr Point third_tab{500, 26};
constexpr Point close_second_tab{388, 26};

/// A default browser that only stores the address it is told to open.
struct RecordingBrowser {
    // The folder serves as the client's XDG data home, where the desktop entry and the list of
    // defaults make the script the handler of https links.
    RecordingBrowser()
    {
        auto const script = folder / "browser.sh";
        // Written without a line break, so that `opened` can be compared with the address as it
        // is.
        write(script, "printf %s \"$1\" > \"$(dirname \"$0\")/opened\"\n");
        write(folder / "applications/browser.desktop",
              "[Desktop Entry]\nType=Application\nName=Browser\nExec=sh " + script.string() + " %u\n");
        write(folder / "applications/mimeapps.list",
              "[Default Applications]\nx-scheme-handler/https=browser.desktop\n");
    }

    static void write(Path const& file, std::string const& text) { must(files::replace(file, as_bytes(text))); }
    std::string opened() const { return files::read_text(folder / "opened").value_or(""); }

    TemporaryFolder folder;
};

// The realm is the base and the browser comes before the client, because the client's environment
// names the files of both. The user signs in once all three exist.
struct UserWithABrowser : realm::QuietRealm {
    UserWithABrowser() { client.sign_in("Mira"); }

    RecordingBrowser browser;
    RunningClient client{
        {{"OMBRIVANTEL_SERVICE_PROFILE", realm->profile_file()}, {"XDG_DATA_HOME", browser.folder.path()}}};
};

// `GameWindow` is the last base, so the client is already running and signed in when the window is
// set up.
struct RealChat : testing::Test, UserWithABrowser, GameWindow {
    RealChat() : GameWindow(client, ProductKind::StarCraft2) { enter(); }

    void await_stored_tabs(std::string const& lines)
    {
        // The quotes around the list make the match exact, since a further tab at either end would
        // break it. `lines` must be escaped as in the JSON file, with a backslash and an n between
        // tabs.
        VirtualDisplay::wait_for("the tabs " + lines, [&] {
            auto const stored = must(files::read_text(client.user_folder() / "preferences.json"));
            return stored.find('"' + lines + '"') != stored.npos;
        });
    }
};

TEST_F(RealChat, ChatsInTabsOpensLinksAndWhispers)
{
    display.set_clipboard("nothing yet");
    say("good evening");
    await_line("Mira: good evening");

    std::string const address = "https://example.org/the-maps-of-the-new-season";
    resident_says("Kestrel", address);
    await_line(address);
    display.click(window, on_the_last_line);
    VirtualDisplay::wait_for("the browser", [&] { return browser.opened() == address; });

    display.click(window, add_after_one_tab);
    display.type("arc");
    display.key("Tab");
    display.key("Return");
    say("/join Den");
    VirtualDisplay::wait_for("the join", [&] { return is_in("Mira", Key::Private{"Den"}); });

    // Drops the third tab to the left of the first. The order general, arcade, Den becomes Den,
    // general, arcade, so the second tab is now the general channel.
    drag(third_tab, {first_tab.x - 40, first_tab.y});
    client.await_trace("reordered tab 2 to 0");
    resident_says("Kestrel", "over here");
    display.click(window, second_tab);
    await_line("Kestrel: over here");
    display.click(window, close_second_tab);
    VirtualDisplay::wait_for("the leave", [&] { return !is_in("Mira", Key::general()); });
    // Closing the general channel leaves Den and the arcade, in the dragged order.
    await_stored_tabs("private:Den\\npublic:" + std::to_string(realm::channel_id::arcade));

    // The name is in lower case on purpose: the whisper still has to reach Kestrel.
    say("/w kestrel psst");
    VirtualDisplay::wait_for("the whisper", [&] { return whispers() == std::vector<std::string>{"Kestrel: psst"}; });
}

TEST_F(RealChat, ReceivesMessagesAfterAReconnect)
{
    display.set_clipboard("nothing yet");
    // `enter` ends with Escape. If a slow client got that key after the cut, it would go back to the games list.
    say("back soon");
    await_line("Mira: back soon");
    realm->cut_connections();
    reconnect();
    // Waits for the second connection, because a line spoken before it could miss the user.
    client.await_connection(2);
    resident_says("Kestrel", "there you are");
    await_line("Kestrel: there you are");
}

} // namespace
} // namespace client
