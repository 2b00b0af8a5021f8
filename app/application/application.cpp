/*
 * Starts the process as the client or as the protocol viewer, and builds the client's surroundings
 * from the environment and the service profile. A client that was started with a dock action first
 * offers it to a client that is already running. If none accepts it, this process opens its own
 * window, listens for later dock actions and then performs its own. Both modes go through
 * `run_windows`, which loads the fonts before a window opens and turns a toolkit error into the
 * exit status.
 */
#include "app/application/application.h"

#include "app/application/actions.h"
#include "app/application/command_line.h"
#include "app/application/dock_actions.h"
#include "app/application/updates.h"
#include "app/protocol_viewer/viewer_window.h"
#include "app/root/client.h"
#include "app/web_auth/web_auth_window.h"
#include "system/folders.h"
#include "system/http/client.h"
#include "system/service_profile.h"
#include "toolkit/decode_ahead.h"
#include "toolkit/toolkit.h"
#include "ui/foundation/text_input_actions.h"
#include "ui/products/games.h"

#include <fmt/core.h>

#include <cstdlib>
#include <fstream>

namespace app {
namespace {

constexpr toolkit::Size first_size{1180, 780};
constexpr toolkit::Size least_size{860, 540};

Surroundings real_surroundings(Environment const& environment)
{
    // A profile that can't be read is reported by the first connection.
    auto const profile = ServiceProfile::load(environment, folders::resources()).value_or(ServiceProfile());
    // `web` and `uplink` below share this one client. Without readable trust roots it is built
    // with default ones.
    auto const web = std::make_shared<http::NetworkClient>(profile.trust_roots().value_or(net::TrustRoots()));
    return {
        .clock = real_clock(),
        .environment = environment,
        .data_folder = folders::user_data(environment),
        .start_session =
            [](ProductKind product, Recorders recorders) {
                return session::start_network_thread(product, std::move(recorders));
            },
        .open_sign_in_window =
            [](session::WebSignInRequest request) { return std::make_shared<WebAuthWindow>(std::move(request)); },
        .web = web,
        .picture_hosts = {profile.text_or_empty(service_field::first_picture_host),
                          profile.text_or_empty(service_field::second_picture_host)},
        .uplink = UplinkSetting{environment, folders::user_data(environment),
                                profile.text_or_empty(service_field::live_endpoint), web},
        .start_update_engine = update_engine_starter(environment),
    };
}

void load_bundled_fonts()
{
    if (auto const loaded = toolkit::load_fonts(); !loaded)
        fmt::print(stderr, "could not load bundled ui fonts: {}\n", loaded.error().text);
}

/// The client and its sessions end with the main window. A protocol viewer's window may stay open after that.
void open_main_window(Environment const& environment)
{
    // The drawing function holds a share of the client and so keeps it alive. The action handlers
    // get a plain reference to the client's view and rely on that share.
    auto const client = std::make_shared<Client>(real_surroundings(environment));
    auto& window = toolkit::open_window({.title = "Ombrivantel", .size = first_size, .min_size = least_size},
                                        [client](toolkit::Window& drawn) { return client->render(drawn); });
    install_window_actions(window, client->view());
}

int run_windows(toolkit::Identity const& identity, std::function<void()> const& start)
{
    auto const ran = toolkit::run(identity, [&] {
        load_bundled_fonts();
        start();
    });
    if (!ran)
        fmt::print(stderr, "ombrivantel: {}\n", ran.error().text);
    return ran ? EXIT_SUCCESS : EXIT_FAILURE;
}

/// The environment that this process was started with. GTK removes the activation token from the current one before
/// `main`.
Environment environment_at_start()
{
    Environment::Variables variables;
    std::ifstream entries("/proc/self/environ");
    // Entries end with a null byte, so a value may contain line breaks. The first "=" separates
    // name and value: "A=b=c" gives "A" and "b=c". An entry without "=" is skipped.
    for (std::string entry; std::getline(entries, entry, '\0');)
        if (auto const equals = entry.find('='); equals != entry.npos)
            variables.emplace(entry.substr(0, equals), entry.substr(equals + 1));
    return Environment(std::move(variables));
}

int run_client(std::optional<std::uint64_t> dock_action)
{
    auto const environment = Environment::of_process();
    // The handover alone uses the environment from the start of the process, because it needs the
    // activation token. If it fails, the same number is performed below, once this process has its
    // own window.
    if (dock_action && hand_over_dock_action(environment_at_start(), *dock_action))
        return EXIT_SUCCESS;

    toolkit::decode_ahead(ui::game_product(leading_product).background_art);
    // Declared outside the start function, because listening ends when the mailbox is destroyed. A
    // local variable in that function would be gone as soon as the function returned.
    std::unique_ptr<Mailbox> dock;
    return run_windows({"com.ombrivantel.sc2-chat", "Ombrivantel"}, [&] {
        install_application_actions();
        open_main_window(environment);
        dock = listen_for_dock_actions(environment, [](DockAction const& action) {
            // The listener runs on a separate thread, so work on windows is posted to the toolkit.
            // The action is copied, since the reference is not valid after the call.
            toolkit::post([action] {
                // The token comes first, because `perform_dock_action` begins by raising the
                // window.
                toolkit::accept_activation(action.activation);
                perform_dock_action(action.number);
            });
        });
        if (dock_action)
            perform_dock_action(*dock_action);
    });
}

/// The viewer has its own application id, so that the desktop doesn't mistake it for the client.
int run_protocol_viewer()
{
    return run_windows({"ombrivantel-protocol-viewer", "Ombrivantel Protocol Viewer"}, [] {
        ui::text_input::default_key_bindings();
        open_protocol_viewer_window();
    });
}

} // namespace

int run_program(int argument_count, char const* const* arguments)
{
    // The temporary vector ends with this statement. That is fine, because the result holds a mode
    // and a number but no views of the arguments.
    auto const command_line = CommandLine::read(std::vector<std::string_view>(arguments, arguments + argument_count));
    return command_line.mode == RunMode::Client ? run_client(command_line.dock_action) : run_protocol_viewer();
}

} // namespace app
