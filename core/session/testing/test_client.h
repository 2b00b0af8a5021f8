#pragma once
#include "core/session/network_thread.h"
#include "system/service_profile.h"

#include <functional>
#include <map>
#include <stdexcept>

namespace session {

/// Replaces the window in tests: runs a game's network thread, and plays the user on the sign-in page. Throws if an
/// awaited event doesn't come.
class TestClient {
public:
    struct Setup {
        /// The user's folder.
        Path home;
        Path profile_file;
        /// What the user enters on the sign-in page.
        std::string name = "Mira";
        Clock const& clock = real_clock();
        std::unique_ptr<LiveFeedRecorderFactory> recorders = std::make_unique<LiveFeedRecorderFactory>();
        ProductKind product = ProductKind::StarCraft2;
        Host const* host = &this_host();
    };

    explicit TestClient(Setup);
    ~TestClient() { stop_network_thread(std::move(worker_)); }

    void send(SessionCommand command) { (void)worker_.commands.send(std::move(command)); }
    void sign_out(Epoch epoch) { worker_.sign_out(epoch); }
    /// The part of a sign-out that does not wait for the thread.
    void forget_account() { worker_.forget_account(); }
    /// Sends the line to the channel in this slot, or else to the channel joined last.
    void say(std::string text, std::optional<std::uint8_t> slot = {});
    void leave(std::uint8_t slot) { send(SessionCommand::Leave{slot, audiences[slot]}); }
    ClientEvent next_event();

    /// Returns the next event that `fits`. Skips other events, but throws after a failure.
    template <class Kind>
    Kind await(std::function<bool(Kind const&)> const& fits = [](Kind const&) { return true; })
    {
        while (true) {
            auto event = next_event();
            if (auto* const found = pick<Kind>(event); found && fits(*found))
                return std::move(*found);
            if (auto const* const failed = event.get_if<ClientEvent::Failed>())
                throw std::runtime_error(failed->text);
        }
    }

    /// Completes web sign-ins until the stage is `Done` or `Offline`. Returns the events until then, except those of
    /// the chat: "Web web-sign-in account Game Native Chat Done".
    std::string follow_connection();
    std::string connect(ConnectRequest = {}, Epoch = 0);
    void sign_in_on_the_web(WebSignInRequest);

    /// State gathered from the events so far.
    AccountSummary account;
    std::optional<std::uint8_t> last_joined_slot;
    std::map<std::uint8_t, Audience> audiences;
    Epoch last_epoch = 0;

private:
    void note_entrance(ClientEvent const&);

    /// `Kind` is one of the client's events or one of the chat's.
    template <class Kind>
    static Kind* pick(ClientEvent& event)
    {
        if constexpr (std::is_constructible_v<sc2::Sc2ChatEvent, Kind>) {
            auto* const chat = event.get_if<ClientEvent::Sc2Chat>();
            return chat ? std::get_if<Kind>(&chat->event) : nullptr;
        } else {
            return event.get_if<Kind>();
        }
    }

    Path profile_file_;
    std::string name_;
    WorkerHandle worker_;
};

} // namespace session
