#pragma once

#include "core/games/sc2/chat/session.h"
#include "realm/sc2/directory.h"
#include "realm/sc2/world.h"
#include "system/service_profile.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"
#include "system/testing/temporary_folder.h"
#include "system/testing/test_clock.h"

#include <gtest/gtest.h>

namespace sc2::chat {

using Texts = std::vector<std::string>;

constexpr ConversationKey::Public general{realm::channel_id::general};
constexpr ConversationKey::Public strategy{realm::channel_id::strategy};

/// Runs the chat session of the user "Mira" against a simulated chat service, over loopback TCP and HTTPS and with a
/// test clock. The connection skips the logon.
class ChatFixture : public testing::Test {
protected:
    using Handling = realm::ChatWorld::Handling;

    explicit ChatFixture(realm::Residents = realm::Residents::Quiet);

    /// Returns the events of the sign-in, except `NoChange`.
    CoreResult<Texts> sign_in(ConversationKey first = general);

    /// Signs in, then calls `settle`.
    void settle_in(ConversationKey first = general);

    /// Pumps until neither side sends anything more. Returns the reported events, except `NoChange`.
    Texts settle();

    CoreResult<> whisper(WhisperTarget target, std::string peer, std::string text, ConversationId conversation = 0)
    {
        return session->whisper({std::move(peer), std::move(text), std::move(target), conversation});
    }

    /// Answers the latest invitation on the given channel index.
    CoreResult<> answer_invitation(std::uint8_t channel_index, bool accept);

    /// Pumps until `pump_inbound` fails, and returns the error.
    CoreError end_of_session();

    /// The latest event of a kind.
    template <class Event>
    Event const& last() const
    {
        for (auto event = events.rbegin(); event != events.rend(); ++event) {
            if (auto const* found = std::get_if<Event>(&*event))
                return *found;
        }
        throw std::runtime_error("no such event was reported");
    }

    /// The state of the simulated service, locked until the end of the statement.
    realm::ChatWorld::HeldStage stage() { return world.stage(); }
    realm::Person& the(std::string_view name) { return stage()->named(name); }
    realm::Person& mira() { return the("Mira"); }
    realm::Room& room(ConversationKey const& key) { return stage()->channel(key); }

    /// Mira's membership in a room, if she is in it.
    std::optional<realm::Room::Member> mira_in(realm::Room const&);

    /// Sends Mira any record, valid or not.
    void tell(NativeRecord);

    /// Registers a script that handles each request of this kind before the simulated service does.
    template <class Request>
    void on(std::function<Handling(Request const&)> script)
    {
        auto const held = stage();
        scripts_.push_back([script](realm::ChatRequest const& request) {
            auto const* wanted = std::get_if<Request>(&request);
            return wanted ? script(*wanted) : Handling::AsUsual;
        });
    }

    template <class Request>
    void swallow()
    {
        on<Request>([](Request const&) { return Handling::Swallowed; });
    }

    /// All requests of this kind that the simulated service has received.
    template <class Request>
    std::vector<Request> requests()
    {
        auto const held = stage();
        std::vector<Request> found;
        for (auto const& request : requests_) {
            if (auto const* wanted = std::get_if<Request>(&request))
                found.push_back(*wanted);
        }
        return found;
    }

    TestClock clock;
    Environment::Variables switches;
    ServiceProfile profile;
    /// Called for each request to the depot. If this returns a response, that is sent instead of the depot's.
    std::function<std::optional<http::Response>(http::Incoming const&)> before_depot;
    std::vector<Sc2ChatEvent> events;
    realm::ChatWorld world;
    std::optional<Sc2ChatSession> session;

private:
    void start_depot();
    void keep(Sc2ChatEvent, Texts&);
    bool pump_until_receipt(Texts&);

    SeededRandom random_;
    TemporaryFolder folder_;
    std::vector<std::function<Handling(realm::ChatRequest const&)>> scripts_;
    std::vector<realm::ChatRequest> requests_;
    std::optional<net::Server> depot_server_;
    std::optional<net::Server> chat_server_;
};

} // namespace sc2::chat
