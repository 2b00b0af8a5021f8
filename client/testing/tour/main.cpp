// What `./run` does where there is no display: uses the real client on a virtual one, and saves pictures of it.

#include "client/testing/running_client.h"

#include <fmt/core.h>

#include <thread>

namespace {

// Not needed for the client to work: they give a picture something to show.
constexpr auto time_to_settle = 2s;
constexpr auto time_to_answer = 7s;

constexpr toolkit::Point record_search{150, 110}, field_search{1100, 110};

// In the StarCraft II window.
constexpr toolkit::Point account_button{21, 21}, games_list_item{150, 195};

void take_tour(Path const& folder)
{
    client::RunningClient client;
    auto const save = [&](client::RunningClient::WindowId const& window, char const* name) {
        client.display().screenshot(window, folder / name);
        fmt::print("{}\n", (folder / name).string());
    };

    save(client.sign_in_page(), "sign-in.png");
    client.sign_in("Visitor");
    std::this_thread::sleep_for(time_to_settle);
    save(client.window(), "games.png");

    client.enter_chat();
    for (auto const* const line : {"hello everyone", "anyone up for a game?"}) {
        client.say(line);
        std::this_thread::sleep_for(time_to_answer);
    }
    save(client.window(), "chat.png");

    for (auto const place : {account_button, games_list_item}) {
        client.display().click(client.window(), place);
        std::this_thread::sleep_for(time_to_settle);
    }
    client.display().key("2");
    std::this_thread::sleep_for(time_to_answer);
    client.display().key("Return");
    for (auto const* const line : {"hello everyone", "/me looks for a game"}) {
        client.say(line);
        std::this_thread::sleep_for(time_to_answer);
    }
    save(client.window(), "remastered.png");

    auto const viewer = client.open_viewer();
    std::this_thread::sleep_for(time_to_settle);
    client.display().click(viewer, record_search);
    client.display().type("chat");
    client.display().key("End");
    client.display().move(viewer, field_search);
    client.display().type("body");
    client.display().key("End");
    client.display().key("Escape");
    std::this_thread::sleep_for(time_to_settle);
    save(viewer, "viewer.png");
}

} // namespace

int main(int argument_count, char** arguments)
{
    if (argument_count != 2) {
        fmt::print(stderr, "usage: tour FOLDER\n");
        return 2;
    }
    try {
        std::filesystem::create_directories(arguments[1]);
        take_tour(arguments[1]);
    } catch (std::exception const& failure) {
        fmt::print(stderr, "The tour broke off: {}\n", failure.what());
        return 1;
    }
}
