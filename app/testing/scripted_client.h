#pragma once

#include "app/testing/scripted_worker.h"
#include "app/testing/test_client.h"

namespace app {

/// The StarCraft II player with exactly this name.
WhisperTarget person_called(std::string name);

/// A channel member whose presence id is the handle plus 1000.
sc2::chat::MemberEntry sample_member(std::uint32_t handle, std::string name, std::optional<std::string> clan_tag = {});

/// The client, with a test in place of its three network threads:
///
///     ScriptedClient client;
///     client.connect();
///     client.enter();
///     client.chat(sc2::chat::Message{"hi", sample_member(2, "Ilka"), 0});
///     client.say("hello");
///     EXPECT_EQ(client.worker().take<SessionCommand::SendChat>().size(), 1);
class ScriptedClient : public TestClient {
public:
    static constexpr std::uint64_t account_id = 4711;
    static constexpr std::uint32_t own_handle = 1;

    explicit ScriptedClient(Environment::Variables = {});
    ~ScriptedClient() override;

    ScriptedWorker& worker(ProductKind product = ProductKind::StarCraft2) { return workers_[index_of(product)]; }

    /// Sends an event to the client, and advances the clock to the tick that handles it.
    void report(session::ClientEvent, ProductKind = ProductKind::StarCraft2);
    void chat(sc2::Sc2ChatEvent);

    /// Reports a complete sign-in of "Mira#1234", who owns these games and joins General on slot 0, where "Ilka" is.
    void connect(std::vector<std::string> owned_codes = {"S2"}, std::uint64_t id = account_id);
    /// Confirms a join and lists the user and the `others`.
    void confirm_join(ConversationKey, std::uint8_t slot, std::vector<sc2::chat::MemberEntry> others = {});

    /// The request of the open sign-in window, or null.
    session::WebSignInRequest* sign_in_request() const { return sign_in_request_.lock().get(); }

private:
    session::WorkerHandle start_session(ProductKind, Recorders) override;
    SignInWindow open_sign_in_window(session::WebSignInRequest) override;

    PerProduct<ScriptedWorker> workers_;
    std::weak_ptr<session::WebSignInRequest> sign_in_request_;
};

} // namespace app
