/*
 * Runs the client with its real network threads against a test realm. The constructor points the
 * environment at the realm's profile, installs an uplink to the realm's live endpoint and starts
 * the client. The await functions then advance the clock in small steps until a condition holds.
 */
#include "app/testing/realm_client.h"

#include "realm/testing/web_user.h"
#include "system/http/client.h"

#include <algorithm>

namespace app {
namespace {

// Slower than real time, so that the client doesn't time out on a loaded machine.
constexpr Duration clock_step = 2ms;

Environment::Variables on_realm(Environment::Variables variables, realm::Realm const& realm)
{
    variables.emplace("OMBRIVANTEL_SERVICE_PROFILE", realm.profile_file());
    return variables;
}

} // namespace

// `QuietRealm` is the first base class, so `realm` already exists when `on_realm` reads it.
RealmClient::RealmClient(Environment::Variables variables, Games games)
    : QuietRealm(std::move(games)), TestClient(on_realm(std::move(variables), *realm))
{
    uplink.emplace(environment(), folders::user_data(environment()), realm->live().endpoint(),
                   std::make_shared<http::NetworkClient>());
    start();
}

RealmClient::~RealmClient()
{
    // Stops here, while the overrides of this class and the realm still exist.
    stop();
}

void RealmClient::await(std::string_view what, std::function<bool()> const& holds)
{
    if (!desktop().wait_until(holds, clock_step))
        throw std::runtime_error("timed out waiting for " + std::string(what) +
                                 "; the window reads: " + window().read());
}

void RealmClient::await_connection()
{
    // A connected session without open tabs passes too, since `all_of` is true for an empty list.
    await("the connection", [this] {
        return view().sc2_session().status.connected() &&
               std::ranges::all_of(sc2_ui().tabs.open, &OpenChannel::roster_synced);
    });
}

void RealmClient::await_text(std::string_view text)
{
    await(text, [this, text] { return window().shows(text); });
}

session::WorkerHandle RealmClient::start_session(ProductKind product, Recorders recorders)
{
    return session::start_network_thread(product, std::move(recorders), {.environment = environment()});
}

// Replies before it returns, with the `user_name` of that moment, so there is no window to hand
// back.
SignInWindow RealmClient::open_sign_in_window(session::WebSignInRequest request)
{
    ++web_sign_ins;
    (void)std::move(request.reply).send(realm::sign_in_on_the_web(request.start_url, user_name, realm->profile()));
    return {};
}

} // namespace app
