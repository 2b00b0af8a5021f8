#include "core/session/credential_cache.h"
#include "core/session/testing/realm_test_bed.h"
#include "realm/sc2/directory.h"
#include "system/files.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Command = SessionCommand;
using Key = sc2::ConversationKey;
using Words = std::vector<std::string>;

/// Sends one word for each call except `on_chat_event`.
struct TellingRecorder final : LiveFeedRecorder {
    explicit TellingRecorder(Sender<std::string> words) : words(std::move(words)) {}
    ~TellingRecorder() override { tell("gone"); }

    void conversation_left(std::uint8_t) override { tell("left"); }
    void heartbeat() override { tell("heartbeat"); }
    void apply_snapshot(std::span<sc2::Sc2ChatEvent const> rosters) override
    {
        tell(fmt::format("snapshot of {}", rosters.size()));
    }
    void conversation_joined(Key const&) override { tell("joined"); }
    void end_session() override { tell("end"); }
    void settle_pending_conversations() override { tell("settle"); }

    void tell(std::string word) const { (void)words.send(std::move(word)); }

    Sender<std::string> words;
};

struct TellingRecorders final : LiveFeedRecorderFactory {
    explicit TellingRecorders(Sender<std::string> words) : words(std::move(words)) {}

    std::unique_ptr<LiveFeedRecorder> sc2_recorder(std::span<Key const>) override
    {
        return std::make_unique<TellingRecorder>(words);
    }

    Sender<std::string> words;
};

Words drain(Receiver<std::string>& words)
{
    Words all;
    while (auto word = words.try_receive())
        all.push_back(*word);
    return all;
}

struct Sc2Loop : testing::Test, RealmTestBed {
    Sc2Loop()
    {
        realm->world().intercept([&world = realm->world(), routines = routines.sender,
                                  others = requests.sender](realm::Visitor&, realm::ChatRequest const& request) {
            if (auto const* const routine = std::get_if<realm::request::Routine>(&request))
                (void)routines.send(routine->route);
            else
                (void)others.send(request);
            if (std::holds_alternative<realm::request::Say>(request))
                world.stage()->say(world.stage()->named("Kestrel"), world.stage()->channel({}), "Heard you");
            return realm::ChatWorld::Handling::AsUsual;
        });
        EXPECT_THAT(client.connect(), testing::EndsWith("Done"));
        general = client.last_joined_slot.value();
    }

    TestClient::Setup recorded_setup()
    {
        auto recorded = setup();
        recorded.recorders = std::make_unique<TellingRecorders>(recorder.sender);
        return recorded;
    }

    /// Waits until the realm has received the requests of all due tasks. The loop has run the tasks by the reply to the
    /// first line, and the realm has read their requests by the reply to the second.
    void make_a_round()
    {
        for (auto const* const line : {"one", "two"}) {
            client.say(line, general);
            client.await<sc2::chat::Message>([](auto const& message) { return message.body == "Heard you"; });
        }
    }

    /// Advances the clock and returns the routes of the routine requests that the realm then received.
    std::vector<sc2::Route> routines_after(Duration time)
    {
        clock.advance(time);
        make_a_round();
        std::vector<sc2::Route> routes;
        while (auto const route = routines.receiver.try_receive())
            routes.push_back(*route);
        return routes;
    }

    template <class Request>
    Request await_request()
    {
        while (true) {
            auto const request = requests.receiver.receive_within(120s).value();
            if (auto const* const found = std::get_if<Request>(&request))
                return *found;
        }
    }

    Channel<std::string> recorder = Channel<std::string>::unbounded();
    Channel<sc2::Route> routines = Channel<sc2::Route>::unbounded();
    Channel<realm::ChatRequest> requests = Channel<realm::ChatRequest>::unbounded();
    TestClient client{recorded_setup()};
    std::uint8_t general = 0;
};

TEST_F(Sc2Loop, DoesEachChoreOnceWhenItIsDue)
{
    auto const time_data = sc2::request_route::ping;
    auto const lobby_frame = sc2::request_route::message_frame;
    EXPECT_THAT(routines_after(0s), testing::Contains(lobby_frame).Times(2));
    EXPECT_THAT(routines_after(14s), testing::IsEmpty());
    EXPECT_EQ(drain(recorder.receiver), Words{});

    EXPECT_THAT(routines_after(1s), testing::IsEmpty());
    EXPECT_EQ(drain(recorder.receiver), (Words{"settle", "snapshot of 1", "heartbeat"}));

    EXPECT_THAT(routines_after(44s), testing::IsEmpty());
    EXPECT_EQ(drain(recorder.receiver), (Words{"snapshot of 1", "heartbeat"}));

    EXPECT_THAT(routines_after(1s), testing::ElementsAre(time_data, lobby_frame, lobby_frame));
    EXPECT_EQ(drain(recorder.receiver), Words{});
    EXPECT_THAT(routines_after(1h), testing::ElementsAre(time_data, lobby_frame, lobby_frame));
}

TEST_F(Sc2Loop, ACommandDoesNotWaitForTheReadToEnd)
{
    // The realm sends nothing and the next periodic task is 15 s away, so a command that waited for the read would take
    // as long.
    auto const start = real_clock().now();
    for (int round = 0; round < 3; ++round)
        make_a_round();
    EXPECT_LT(real_clock().now() - start, 15s);
}

TEST_F(Sc2Loop, ARejectedCommandIsReportedAndTheSessionGoesOn)
{
    constexpr std::uint8_t unused_slot = 5;
    client.send(Command::SendChat{"hello", unused_slot, {"public:1029", "Looking for Team"}});
    client.send(Command::Leave{unused_slot, {"public:1029"}});
    EXPECT_EQ(client.await<ClientEvent::StatusLine>().text, "You are no longer in Looking for Team.");

    client.say(std::string(2000, 'x'), general);
    client.send(Command::Whisper{"Nobody", " ", {WhisperTarget::Wc3Account{1}}});
    client.send(Command::Join{Key::Private{std::string(200, 'x')}});
    for (int wish = 0; wish < 3; ++wish)
        EXPECT_THAT(client.await<ClientEvent::StatusLine>().text, Not(testing::StartsWith("native protocol error")));
    client.await<sc2::chat::JoinFailed>();

    client.send(Command::Connect{.epoch = 9});
    client.send(Command::ScrJoin{"elsewhere"});
    make_a_round();
    EXPECT_EQ(client.last_epoch, 9u);

    client.leave(general);
    client.send(Command::Disconnect{});
    EXPECT_EQ(client.follow_connection(), "Offline");
    EXPECT_THAT(drain(recorder.receiver), testing::IsSupersetOf({"joined", "left", "end"}));
    EXPECT_TRUE(files::exists(user_file("web-credentials-S2.bin")));
}

TEST_F(Sc2Loop, AWhisperToAnUnresolvedNameComesBackAfterADisconnect)
{
    client.send(Command::Whisper{"Nobody", "hello?", {WhisperTarget::Name{"Nobody"}}});
    client.send(Command::Disconnect{});
    EXPECT_EQ(client.follow_connection(), "Offline");
    auto const refused = client.await<ClientEvent::WhisperRefused>();
    EXPECT_EQ(refused.text, "hello?");
    EXPECT_EQ(refused.target, WhisperTarget{WhisperTarget::Name{"Nobody"}});
}

TEST_F(Sc2Loop, SendsTheUsersAnswersToInvitations)
{
    auto const stage = [this] { return realm->world().stage(); };
    for (bool const accept : {false, true}) {
        SCOPED_TRACE(accept);
        stage()->invite_to_club(stage()->named("Mira"), realm::club_id::war_council);
        auto const club = client.await<sc2::chat::ClubInvitation>().club_id;
        client.send(Command::AnswerClubInvitation{club, accept});
        EXPECT_THAT(await_request<realm::request::AnswerClubInvitation>(), testing::FieldsAre(club, accept));

        stage()->invite_to_party(stage()->named("Brick"), stage()->named("Mira"));
        auto const party = client.await<sc2::chat::PartyInvitation>();
        client.send(Command::AnswerPartyInvitation{accept, party.channel_index, party.party});
        EXPECT_THAT(await_request<realm::request::AnswerPartyInvitation>(),
                    testing::FieldsAre(party.channel_index, accept));
    }
}

TEST_F(Sc2Loop, ReportsAFailedAnswerOrSearch)
{
    client.send(Command::AnswerClubInvitation{1, true});
    client.send(Command::AnswerPartyInvitation{true, 7});
    client.send(Command::SearchClubs{std::string(200, 'x')});
    for (auto const* const text :
         {"native protocol error: that group invitation is no longer pending", "That invitation is no longer open.",
          "bsn protocol error: value 200 is outside BSN range [0, 128]"})
        EXPECT_EQ(client.await<ClientEvent::StatusLine>().text, text);

    client.send(Command::SearchClubs{" club "});
    EXPECT_EQ(await_request<realm::request::SearchClubs>().name, " club ");
    client.await<sc2::chat::ClubSearchResults>();
}

TEST_F(Sc2Loop, InstallsACredentialAndEndsIfItCannot)
{
    client.send(Command::InstallCredential{*SecretBytes::copy_of(as_bytes("minted"))});
    make_a_round();
    auto const stored = must(CredentialCache({user_file("web-credentials-S2.bin")}).load());
    EXPECT_EQ(as_text(stored.value().view()), "minted");

    client.send(Command::InstallCredential{*SecretBytes::copy_of(Bytes(CredentialCache::longest_credential + 1))});
    EXPECT_EQ(client.follow_connection(), "(authentication error: credential cache has an invalid length) Offline");
}

TEST_F(Sc2Loop, ALostConnectionEndsTheSessionWithoutCallingEndSession)
{
    realm->cut_connections();
    EXPECT_THAT(client.follow_connection(), testing::MatchesRegex(R"(\(.+\) Offline)"));
    EXPECT_EQ(drain(recorder.receiver), Words{"gone"});
}

TEST_F(Sc2Loop, AShutdownEndsTheSessionAndASecondOneTheThread)
{
    client.send(Command::Shutdown{});
    EXPECT_EQ(client.follow_connection(), "(transport error: application closed) Offline");
    EXPECT_EQ(drain(recorder.receiver), (Words{"end", "gone"}));

    client.send(Command::Shutdown{});
    EXPECT_THAT([this] { client.next_event(); }, testing::ThrowsMessage<std::runtime_error>("the thread has ended"));
}

} // namespace
} // namespace session
