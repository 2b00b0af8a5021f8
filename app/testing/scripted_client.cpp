/*
 * Lets a test speak for the client's network threads. `start_session` hands the client the
 * channels of a `ScriptedWorker`, and `report` sends an event through them and advances the clock
 * by one tick. The other reporting functions build on `report`, so that each step gets its own
 * tick before the next is sent.
 */
#include "app/testing/scripted_client.h"

namespace app {

using session::ClientEvent;

WhisperTarget person_called(std::string name)
{
    return {WhisperTarget::ToonName{{.name = std::move(name)}}};
}

sc2::chat::MemberEntry sample_member(std::uint32_t handle, std::string name, std::optional<std::string> clan_tag)
{
    return {.display_name = name,
            .person = person_called(name),
            .clan_tag = std::move(clan_tag),
            .presence_id = 1000 + handle,
            .member_handle = handle,
            .presence = sc2::PresenceKind::Available};
}

ScriptedClient::ScriptedClient(Environment::Variables variables) : TestClient(std::move(variables))
{
    // Not left to the base constructor, where a virtual call would not reach this class's
    // `start_session`.
    start();
}

ScriptedClient::~ScriptedClient()
{
    stop();
}

void ScriptedClient::report(ClientEvent event, ProductKind product)
{
    worker(product).send(std::move(event));
    advance(ControllerPump::tick_spacing);
}

void ScriptedClient::chat(sc2::Sc2ChatEvent event)
{
    report(ClientEvent::Sc2Chat{std::move(event)});
}

void ScriptedClient::connect(std::vector<std::string> owned_codes, std::uint64_t id)
{
    report(ClientEvent::Stage{ConnectionStage::Web});
    report(ClientEvent::AccountGames{{id, "Mira#1234", std::move(owned_codes), 2}});
    for (auto const stage : {ConnectionStage::Game, ConnectionStage::Native, ConnectionStage::Chat})
        report(ClientEvent::Stage{stage});
    chat(sc2::chat::PublicChannelCatalog{{{"General", 1028}, {"Protoss Strategy", 1030}, {"Practice League", 1033}}});
    confirm_join(ConversationKey::general(), 0, {sample_member(2, "Ilka#77")});
    report(ClientEvent::Stage{ConnectionStage::Done});
}

void ScriptedClient::confirm_join(ConversationKey key, std::uint8_t slot, std::vector<sc2::chat::MemberEntry> others)
{
    // The user comes first with handle 1, so the `others` need handles from 2 up.
    others.insert(others.begin(), sample_member(own_handle, "Mira#1234"));
    chat(sc2::chat::ChannelJoined{.key = std::move(key), .local_member = own_handle, .channel_slot = slot});
    chat(sc2::chat::RosterUpdate{std::move(others), true, slot});
    // This tick comes on top of the one for each event, so a join takes three ticks.
    advance(ControllerPump::tick_spacing);
}

session::WorkerHandle ScriptedClient::start_session(ProductKind product, Recorders)
{
    return worker(product).start();
}

SignInWindow ScriptedClient::open_sign_in_window(session::WebSignInRequest request)
{
    // The client gets the owning pointer and the test keeps a weak one, so `sign_in_request()`
    // turns null once the client drops the window.
    auto window = std::make_shared<session::WebSignInRequest>(std::move(request));
    sign_in_request_ = window;
    return window;
}

} // namespace app
