#pragma once

#include "app/testing/test_client.h"
#include "realm/testing/quiet_realm.h"

namespace app {

/// The client with its real workers, connected to a `QuietRealm`. The web sign-in completes without a page:
///
///     RealmClient client;
///     client.await_connection();
///     client.enter();
///     client.resident_says("Kestrel", "hi");
///     client.await_text("Kestrel: hi");
class RealmClient : public realm::QuietRealm, public TestClient {
public:
    explicit RealmClient(Environment::Variables = {}, Games = {ProductKind::StarCraft2});
    ~RealmClient() override;

    // These functions wait in real time, while the client's clock advances slowly. They throw after a timeout.

    void await(std::string_view what, std::function<bool()> const& holds);
    /// Waits until every tab is joined and lists its members.
    void await_connection();
    void await_text(std::string_view shown_in_the_window);

    std::string user_name = "Mira"; ///< The user name for the next web sign-in.
    int web_sign_ins = 0;

private:
    session::WorkerHandle start_session(ProductKind, Recorders) override;
    SignInWindow open_sign_in_window(session::WebSignInRequest) override;
};

} // namespace app
