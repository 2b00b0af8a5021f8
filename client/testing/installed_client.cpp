/*
 * Runs the client as a user has it, installed and started by its launcher, and takes it through
 * updates. The process of interest is not the one that was started, so it is found through the
 * owner of the main window. That owner must be looked up while the window still exists, before any
 * step that ends the client.
 */
#include "client/testing/installed_client.h"

#include "realm/releases/releases.h"
#include "system/files.h"
#include "system/service_profile.h"
#include "system/strings.h"
#include "system/testing/results.h"

#include <csignal>

namespace client {
namespace {

using toolkit::VirtualDisplay;

/// The right-hand button of the update dialog, in a window of the initial size.
constexpr toolkit::Point primary_button{670, 634};

} // namespace

// `Installation` is the first base, so the launcher is already in place when its path is passed
// on.
InstalledClient::InstalledClient(Environment::Variables variables)
    : RunningClient(Unstarted{}, std::move(variables), launcher())
{}

// The launcher has started the client, so the client is no child of this process. A client without a window ends when
// the display is closed.
InstalledClient::~InstalledClient()
{
    if (!display().shows("Ombrivantel"))
        return;
    auto const id = id_of_window_owner();
    // Found before the signal is sent, so that there is still a process to watch until its end.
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
    // The address loses its last part: a feed at "a/b/appcast.xml" gives "a/b".
    make_release({.version = std::move(version),
                  .notes = std::move(notes),
                  .key = realm_folder() / realm::release_key_file,
                  .address = feed.substr(0, feed.rfind('/')),
                  .folder = realm_folder() / realm::releases_folder});
}

void InstalledClient::take_update()
{
    must(files::remove(realm_folder() / realm::releases_folder / "appcast.xml"));
    auto const client = owner_of_window();
    display().move(window(), primary_button);
    // The pointer is already on the button, so the rounds need no window, which may vanish between
    // them. The 300 ms wait is both the test and the pause between clicks.
    VirtualDisplay::wait_for("the client to make way", [&] {
        display().press();
        display().release();
        return client.wait_for_end(300ms).has_value();
    });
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
