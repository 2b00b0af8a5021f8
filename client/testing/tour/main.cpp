// Run by `./run` if there is no display: uses the real client on a virtual display, and saves screenshots.

#include "client/testing/game_window.h"
#include "client/testing/viewer_window.h"

#include <fmt/core.h>

#include <thread>

namespace {

// Pauses before the screenshots, in which animations end and other people reply.
constexpr auto time_to_settle = 2s;
// Spent once in each game, after the line is sent, so the tour waits 21 s for answers in all.
constexpr auto time_to_answer = 7s;

struct Stop {
    ProductKind game;
    char const* line;
    char const* picture;
};

// The order is that of the visits. The first line is also looked up in the protocol viewer at the
// end, so it must be one that has been sent.
constexpr Stop stops[] = {
    {ProductKind::StarCraft2, "hello everyone, anyone up for a game?", "chat.png"},
    {ProductKind::Remastered, "hello from the old days", "remastered.png"},
    {ProductKind::Warcraft3, "hello, and well met", "reforged.png"},
};

void take_tour(Path const& folder)
{
    client::RunningClient client;
    // Takes the window as an argument, since the sign-in page and the viewer have windows of their
    // own. The path is printed only after the screenshot has been taken.
    auto const save = [&](client::RunningClient::WindowId const& window, char const* name) {
        client.display().screenshot(window, folder / name);
        fmt::print("{}\n", (folder / name).string());
    };

    save(client.sign_in_page(), "sign-in.png");
    client.sign_in("Visitor");
    // Waits for a session in every game, so that the picture of the games list does not show one
    // still signing in.
    for (auto const& stop : stops)
        client::GameWindow(client, stop.game).await_session();
    std::this_thread::sleep_for(time_to_settle);
    save(client.window(), "games.png");

    for (auto const& stop : stops) {
        client::GameWindow game(client, stop.game);
        game.enter();
        game.say(stop.line);
        std::this_thread::sleep_for(time_to_answer);
        save(game.window, stop.picture);
        // The next `enter` works from the games list, and so does the menu step after the last
        // game.
        game.leave();
    }

    auto const viewer = client.open_viewer();
    client::viewer_window::select_sent_line(client.display(), stops[0].line);
    client.display().key("Escape");
    std::this_thread::sleep_for(time_to_settle);
    save(viewer, "viewer.png");
}

} // namespace

int main(int argument_count, char** arguments)
{
    // Wrong usage ends with 2 and a failed tour with 1, so a caller can tell them apart.
    if (argument_count != 2) {
        fmt::print(stderr, "usage: tour FOLDER\n");
        return 2;
    }
    try {
        std::filesystem::create_directories(arguments[1]);
        take_tour(arguments[1]);
    } catch (std::exception const& failure) {
        fmt::print(stderr, "The tour failed: {}\n", failure.what());
        return 1;
    }
}
