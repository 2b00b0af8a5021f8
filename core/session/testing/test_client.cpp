#include "core/session/testing/test_client.h"

#include "realm/testing/web_user.h"
#include "system/overloaded.h"
#include "system/strings.h"
#include "system/testing/results.h"

namespace session {
namespace {

constexpr auto patience = 120s;

/// One word for the event; empty for events of the chat.
std::string word_for(ClientEvent const& event)
{
    static constexpr char const* stages[] = {"Offline", "Web", "Game", "Native", "Chat", "Done"};
    return std::visit<std::string>(
        Overloaded{
            [](ClientEvent::Stage const& told) { return stages[static_cast<std::size_t>(told.stage)]; },
            [](ClientEvent::WebSignIn const& told) {
                return told.request.fresh_sign_in ? "fresh-web-sign-in" : "web-sign-in";
            },
            [](ClientEvent::CredentialMinted const& told) {
                return fmt::format("minted-{}", program_code(told.product));
            },
            [](ClientEvent::AccountGames const&) { return "account"; },
            [](ClientEvent::Failed const& told) { return "(" + told.text + ")"; },
            [](auto const&) { return ""; },
        },
        event.value);
}

} // namespace

TestClient::TestClient(Setup setup)
    : profile_file_(setup.profile_file), name_(setup.name),
      worker_(start_network_thread(
          setup.product, std::move(setup.recorders),
          {.environment = Environment({{"APPDATA", setup.home}, {"OMBRIVANTEL_SERVICE_PROFILE", setup.profile_file}}),
           .clock = setup.clock,
           .host = *setup.host}))
{}

ClientEvent TestClient::next_event()
{
    auto event = worker_.events.receive_within(patience);
    if (!event)
        throw std::runtime_error(event.error() == NoMessage::Closed ? "the thread has ended" : "no event came");
    last_epoch = event->epoch;
    if (auto const* const games = pick<ClientEvent::AccountGames>(*event))
        account = games->account;
    note_entrance(*event);
    return *std::move(event);
}

void TestClient::note_entrance(ClientEvent const& event)
{
    auto const enter = [this](std::uint8_t slot, Audience audience) {
        audiences[slot] = std::move(audience);
        last_joined_slot = slot;
    };
    if (auto const* const chat = event.get_if<ClientEvent::Sc2Chat>())
        if (auto const* const joined = std::get_if<sc2::chat::ChannelJoined>(&chat->event))
            enter(joined->channel_slot, {joined->key.identity(), joined->key.fallback_title()});
    if (auto const* const told = event.get_if<ClientEvent::ScrChannel>())
        enter(0, {told->channel.key(), told->channel.title()});
    if (auto const* const chat = event.get_if<ClientEvent::Wc3Chat>())
        if (auto const* const entered = std::get_if<wc3::Wc3Activity::ChannelEntered>(&chat->activity.what))
            enter(entered->slot, {entered->channel, entered->channel});
}

void TestClient::say(std::string text, std::optional<std::uint8_t> slot)
{
    auto const there = slot.value_or(last_joined_slot.value_or(0));
    send(SessionCommand::SendChat{std::move(text), there, audiences[there]});
}

std::string TestClient::follow_connection()
{
    std::vector<std::string> story;
    while (story.empty() || (story.back() != "Done" && story.back() != "Offline")) {
        auto event = next_event();
        if (auto word = word_for(event); !word.empty())
            story.push_back(std::move(word));
        if (auto* const web = event.get_if<ClientEvent::WebSignIn>())
            sign_in_on_the_web(std::move(web->request));
    }
    return strings::join(story, " ");
}

std::string TestClient::connect(ConnectRequest request, Epoch epoch)
{
    send(SessionCommand::Connect{std::move(request), epoch});
    return follow_connection();
}

void TestClient::sign_in_on_the_web(WebSignInRequest request)
{
    auto const profile = must(ServiceProfile::read(profile_file_));
    (void)std::move(request.reply).send(realm::sign_in_on_the_web(request.start_url, name_, profile));
}

} // namespace session
