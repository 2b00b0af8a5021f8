/*
 * Plays a user who picks a chat background and then reconnects from the warning about a lost
 * realm. Waits for a stored file, a trace line and a pixel keep the steps in order, and clicks
 * need the window at its initial size.
 */
#include "client/testing/running_client.h"
#include "system/files.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

// Positions in a window of the initial size.
constexpr Point seventh_background{778, 365};
constexpr Point reconnect_button{670, 466};
constexpr Point reconnect_button_edge{596, 466};
constexpr toolkit::Color alarm_amber = toolkit::rgb(0xf0a030);

TEST(RealClient, TheSettingsAndTheDisconnectWarningTakeClicks)
{
    RunningClient client{{{"OMBRIVANTEL_TRACE", "1"}}};
    auto& display = client.display();
    client.sign_in("Mira");
    client.enter_chat();
    auto const main = client.window();

    display.key("ctrl+comma");
    // The click is part of the polled condition, so one that comes before the settings are open is
    // repeated. The seventh background is stored as 6 because the index counts from zero.
    VirtualDisplay::wait_for("the background to be stored", [&] {
        display.click(main, seventh_background);
        auto const stored = files::read_text(client.user_folder() / "preferences.json").value_or("");
        return stored.find(R"("chatBackgroundIndex.S2": 6)") != stored.npos;
    });
    display.key("Escape");
    client.await_trace(R"(key "escape")"); // A late Escape would dismiss the warning.

    client.kill_realm();
    VirtualDisplay::wait_for("the warning", [&] { return display.pixel(main, reconnect_button_edge) == alarm_amber; });
    client.start_realm();
    display.click(main, reconnect_button);
    // The sign-in made the first connection, so the button has to bring about a second.
    client.await_connection(2);
}

} // namespace
} // namespace client
