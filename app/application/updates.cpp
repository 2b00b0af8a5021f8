/*
 * Builds the update engine's configuration and offers a function that starts the engine with it.
 * Commands go directly to the engine. Its events pass through one channel to a forwarding thread,
 * which sends them on as JSON text through a second channel. The returned command function owns
 * both the engine and the thread, so they live as long as a copy of it does.
 */
#include "app/application/updates.h"

#include "system/folders.h"
#include "system/service_profile.h"
#include "system/thread.h"
#include "system/trace.h"
#include "system/unicode.h"
#include "updater/engine.h"

namespace app {
namespace {

std::string feed_address(Environment const& environment, ServiceProfile const& profile)
{
    // The variable takes precedence over the profile's address, unless its value isn't valid
    // Unicode.
    auto const chosen = environment.get("OMBRIVANTEL_UPDATE_FEED_URL");
    return chosen && unicode::is_valid(*chosen) ? *chosen : profile.text_or_empty(service_field::update_feed_url);
}

Result<updater::UpdaterConfig> updater_config(Environment const& environment)
{
    auto const profile = TRY(ServiceProfile::load(environment, folders::resources()));
    auto const key = TRY(profile.text(service_field::update_public_key));
    auto config = updater::resolve_update_paths(
        {feed_address(environment, profile), key, OMBRIVANTEL_VERSION, "Ombrivantel", "com.ombrivantel.sc2-chat"},
        folders::executable(), environment);
    if (!config)
        return fail(config.error().to_string());
    config->trust_roots = TRY(profile.trust_roots());
    return *std::move(config);
}

void forward_updater_events(Receiver<updater::UpdateEvent> events, Sender<std::string> texts)
{
    name_this_thread("ombrivantel-updater-events");
    // Ends when the engine closes its channel or when nobody receives the texts any more.
    for (auto event = events.receive(); event && texts.send(event->to_json());)
        event = events.receive();
}

// Members are destroyed in reverse order, and a `jthread` joins when destroyed. With the members
// swapped, that join would wait for a channel that is still open.
struct Threads {
    std::jthread forwarder; ///< Ends when `engine` closes the event channel. `engine` is destroyed first.
    updater::UpdateEngine engine;
};

UpdateEngine start_engine(updater::UpdaterConfig const& config)
{
    auto events = Channel<updater::UpdateEvent>::unbounded();
    auto texts = Channel<std::string>::unbounded();
    auto const threads = std::make_shared<Threads>(
        std::jthread(forward_updater_events, std::move(events.receiver), std::move(texts.sender)),
        updater::UpdateEngine::start(config, std::move(events.sender)));
    return {[threads](UpdateCommand command) { threads->engine.send(command); }, std::move(texts.receiver)};
}

} // namespace

std::function<UpdateEngine()> update_engine_starter(Environment const& environment)
{
    auto const config = updater_config(environment);
    // The starter holds a copy of the configuration, so it can be called after this function has
    // returned.
    if (config)
        return std::bind_front(start_engine, *config);
    trace_line("no updates: " + config.error().text);
    return nullptr;
}

} // namespace app
