#include "app/application/application.h"

#include "app/application/actions.h"
#include "app/application/command_line.h"
#include "app/application/dock_actions.h"
#include "app/root/client.h"
#include "app/web_auth/web_auth_window.h"
#include "system/folders.h"
#include "system/http/client.h"
#include "system/service_profile.h"
#include "toolkit/toolkit.h"

#include <fmt/core.h>

#include <cstdlib>

namespace app {
namespace {

constexpr toolkit::Size first_size{1180, 780};
constexpr toolkit::Size least_size{860, 540};

/// A profile that can't be read is reported by the first connection.
std::vector<std::string> picture_hosts(Environment const& environment)
{
    auto const profile = ServiceProfile::load(environment, folders::resources()).value_or(ServiceProfile());
    return {profile.text_or_empty(service_field::first_picture_host),
            profile.text_or_empty(service_field::second_picture_host)};
}

Surroundings real_surroundings(Environment const& environment)
{
    return {
        .clock = real_clock(),
        .environment = environment,
        .data_folder = folders::user_data(environment),
        .start_session =
            [](ProductKind product) {
                return session::start_network_thread(product, std::make_unique<session::LiveFeedRecorderFactory>());
            },
        .open_sign_in_window =
            [](session::WebSignInRequest request) { return std::make_shared<WebAuthWindow>(std::move(request)); },
        .web = std::make_shared<http::NetworkClient>(),
        .picture_hosts = picture_hosts(environment),
    };
}

void load_bundled_fonts()
{
    if (auto const loaded = toolkit::load_fonts(); !loaded)
        fmt::print(stderr, "could not load bundled ui fonts: {}\n", loaded.error().text);
}

/// The client and the ear for dock actions last as long as this window does.
void open_main_window(Environment const& environment)
{
    auto const client = std::make_shared<Client>(real_surroundings(environment));
    std::shared_ptr const dock = listen_for_dock_actions(
        environment, [](std::uint8_t number) { toolkit::post([number] { perform_dock_action(number); }); });
    auto& window = toolkit::open_window({.title = "Ombrivantel", .size = first_size, .min_size = least_size},
                                        [client, dock](toolkit::Window& drawn) { return client->render(drawn); });
    install_window_actions(window, client->view());
}

int run_client(std::optional<std::uint64_t> dock_action)
{
    auto const environment = Environment::of_process();
    if (dock_action && hand_over_dock_action(environment, *dock_action))
        return EXIT_SUCCESS;

    auto const ran = toolkit::run({"com.ombrivantel.sc2-chat", "Ombrivantel"}, [&] {
        load_bundled_fonts();
        install_application_actions();
        open_main_window(environment);
        if (dock_action)
            perform_dock_action(*dock_action);
    });
    if (!ran)
        fmt::print(stderr, "ombrivantel: {}\n", ran.error().text);
    return ran ? EXIT_SUCCESS : EXIT_FAILURE;
}

} // namespace

int run_program(int argument_count, char const* const* arguments)
{
    auto const command_line = CommandLine::read(std::vector<std::string_view>(arguments, arguments + argument_count));
    if (command_line.mode == RunMode::Client)
        return run_client(command_line.dock_action);
    fmt::print(stderr, "{}\n", no_protocol_viewer);
    return EXIT_FAILURE;
}

} // namespace app
