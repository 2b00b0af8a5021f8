#include "client/testing/installed_client.h"

#include "realm/releases/releases.h"
#include "system/service_profile.h"
#include "system/strings.h"
#include "system/testing/results.h"

#include <csignal>

namespace client {
namespace {

using toolkit::VirtualDisplay;

/// The update dialog's right button, in a window of the first size.
constexpr toolkit::Point primary_button{850, 630};

} // namespace

InstalledClient::InstalledClient(Environment::Variables variables)
    : RunningClient(Unstarted{}, std::move(variables), launcher())
{}

// The client is no child of ours. One that has no window yet ends with the display.
InstalledClient::~InstalledClient()
{
    if (!display().shows("Ombrivantel"))
        return;
    auto const id = id_of_window_owner();
    if (auto const client = WatchedProcess::find(id); client && kill(static_cast<pid_t>(id), SIGTERM) == 0)
        client->wait_for_end(VirtualDisplay::patience);
}

void InstalledClient::quit()
{
    auto const client = owner_of_window();
    display().key("ctrl+q");
    must(client.wait_for_end(VirtualDisplay::patience));
}

void InstalledClient::publish(std::string version, std::string notes)
{
    auto const profile = must(ServiceProfile::read(realm_folder() / ServiceProfile::file_name));
    auto const feed = must(profile.text(service_field::update_feed_url));
    make_release({.version = std::move(version),
                  .notes = std::move(notes),
                  .key = realm_folder() / realm::release_key_file,
                  .address = feed.substr(0, feed.rfind('/')),
                  .folder = realm_folder() / realm::releases_folder});
}

void InstalledClient::withdraw()
{
    remove_all(realm_folder() / realm::releases_folder);
}

void InstalledClient::take_update()
{
    auto const client = owner_of_window();
    auto const main = window();
    auto const click_until = [&](std::string_view event) {
        VirtualDisplay::wait_for(event, [&, before = times_traced(event)] {
            display().click(main, primary_button);
            return times_traced(event) > before;
        });
    };
    click_until(R"("kind":"downloading")");
    await_trace(R"("kind":"ready")");
    withdraw();
    click_until(R"("kind":"installing")");
    must(client.wait_for_end(VirtualDisplay::patience));
}

WatchedProcess InstalledClient::owner_of_window()
{
    return must(WatchedProcess::find(id_of_window_owner()));
}

std::uint32_t InstalledClient::id_of_window_owner()
{
    auto const lines = must(display().run("xdotool", {"getwindowpid", window().number}));
    return strings::parse_integer<std::uint32_t>(lines.at(0)).value();
}

} // namespace client
