#include "core/session/sc2_sign_in.h"

#include "core/capture/capture_store.h"
#include "core/session/account.h"
#include "core/session/testing/realm_test_bed.h"
#include "system/files.h"
#include "system/testing/processor_time.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Key = sc2::ConversationKey;
using Keys = std::vector<Key>;
using Codes = std::vector<std::string>;
namespace method = bgs::method;

TEST(Rejoin, KeepsUpToSixDistinctConversationsAndNoParty)
{
    Key const general = Key::Public{1028};
    EXPECT_EQ(normalise_rejoin({Key::Party{}, general, general, Key::Club{7}}), (Keys{general, Key::Club{7}}));
    EXPECT_EQ(normalise_rejoin({Key::Party{}}), Keys{general});

    Keys many{Key::Private{"den"}, Key::Private{"Den"}};
    for (std::uint32_t id = 1; id <= 6; ++id)
        many.push_back(Key::Club{id});
    EXPECT_EQ(normalise_rejoin(many), Keys(many.begin(), many.begin() + 6));
}

TEST(Rejoin, JoinsPrivateConversationsOnlyForTheAccountThatHadThemOpen)
{
    ConnectRequest request{.rejoin = {Key::Private{"den"}, Key::general(), Key::Club{7}}};
    EXPECT_EQ(request.rejoin_as(1), request.rejoin) << "a list stored before accounts were told apart";
    request.open_before[1] = {Key::Club{8}};
    EXPECT_EQ(request.rejoin_as(1), Keys{Key::Club{8}});
    EXPECT_EQ(request.rejoin_as(2), Keys{Key::general()});
}

TEST(OwnedGames, AreThoseInTheAccountStateAndThoseWithAValidLicence)
{
    ServiceProfile profile;
    profile.set(service_field::starcraft2_licenses, "1");
    profile.set(service_field::remastered_licenses, "2, 3");
    profile.set(service_field::warcraft3_licenses, "4");
    bgs::AccountSummary const account{{{1}, {3, 11'000'000}, {4, 9'000'000}, {5}}, {{.program = 0x5332}}};
    EXPECT_EQ(owned_games_now(account, profile, WallTime(10s)), (Codes{"S2", "S1"}));
}

TEST(OwnedGames, AreFoundQuicklyAmongManyPrograms)
{
    constexpr std::uint32_t programs = 100'000;
    bgs::AccountState state{.game_accounts = {{}}};
    for (std::uint32_t program = 1; program <= programs; ++program)
        state.game_accounts[0].handle.push_back({.program = program});
    auto const start = processor_time();
    EXPECT_GT(owned_games_now(bgs::summarize(state), {}, {}).size(), programs / 2);
    EXPECT_LT(processor_time() - start, 5s);
}

struct Connecting : testing::Test, RealmTestBed {
    void sign_in_once() { ASSERT_THAT(TestClient(setup()).connect(), testing::EndsWith("Done")); }
    bool has_credential() const { return files::exists(credential_file); }

    Path const credential_file = user_file("web-credentials-S2.bin");
    TestClient client{setup()};
};

TEST_F(Connecting, RequestsCredentialsForTheOtherOwnedGames)
{
    realm->front_door().follow({.games = {ProductKind::StarCraft2, ProductKind::Warcraft3}});
    EXPECT_EQ(client.connect(), "Web web-sign-in minted-W3 account Game Native Chat Done");
    auto const mira = realm::account_named("Mira");
    EXPECT_EQ(client.account, (AccountSummary{mira.id, mira.battle_tag, Codes{"S2", "W3"}, 1}));
}

TEST_F(Connecting, SucceedsWithoutTheAccountState)
{
    realm->front_door().follow({.games = {ProductKind::Warcraft3}, .denied = method::get_account_state});
    EXPECT_EQ(client.connect(), "Web web-sign-in account Game Native Chat Done");
    EXPECT_FALSE(client.account.owned_programs);
}

TEST_F(Connecting, AFreshSignInSkipsTheCacheAndMustMatchTheAuthoritativeAccount)
{
    sign_in_once();
    auto const mira = realm::account_named("Mira");
    auto const cookies = user_file("ombrivantel-battle-net/cookies.sqlite");
    must(files::replace(cookies, as_bytes("Mira's")));
    EXPECT_EQ(client.connect({.authoritative_account_id = 5, .fresh_sign_in = true}),
              fmt::format("Web web-sign-in (authentication error: StarCraft II authenticated {} ({}), but Ombrivantel "
                          "is signed in as the authoritative account (5)) Offline",
                          mira.battle_tag, mira.id));
    EXPECT_FALSE(has_credential()) << "the next sign-in would use the wrong account";
    EXPECT_FALSE(files::exists(cookies)) << "the page would sign in to the wrong account again";
    EXPECT_EQ(client.connect({.fresh_sign_in = true}),
              "Web fresh-web-sign-in minted-S1 minted-W3 account Game Native Chat Done");
}

TEST_F(Connecting, DeletesACredentialThatIsRejectedOrCannotBeRenewed)
{
    sign_in_once();
    realm->front_door().follow({.denied = method::logon});
    EXPECT_THAT(client.connect(), testing::EndsWith("Offline"));
    EXPECT_TRUE(has_credential()) << "the credential was not rejected";

    realm->front_door().follow({.denied = method::generate_web_credentials});
    EXPECT_EQ(client.connect(), "Web (server rejected the request: AuthenticationService.GenerateWebCredentials "
                                "failed: 3 (DENIED)) Offline");
    EXPECT_FALSE(has_credential());

    must(files::replace(credential_file, as_bytes("stale")));
    client.send(SessionCommand::Connect{});
    std::optional request = client.await<ClientEvent::WebSignIn>();
    EXPECT_FALSE(has_credential());
    request.reset();
    EXPECT_EQ(client.follow_connection(), "(transport error: application closed) Offline");
}

TEST_F(Connecting, RetriesOnceWithoutARejectedCredential)
{
    sign_in_once();
    realm->front_door().follow({.logon_error = 12});
    EXPECT_THAT(client.connect(), testing::EndsWith("Offline"));
    EXPECT_TRUE(has_credential()) << "every logon is refused";
    for (auto const refusal : {realm::OnCredential::RefuseByStatus, realm::OnCredential::RefuseByOutcome}) {
        realm->front_door().follow({.games = {}, .on_credential = refusal});
        ASSERT_EQ(client.connect(), "Web web-sign-in account Game Native Chat Done");
        client.send(SessionCommand::Disconnect{});
        EXPECT_EQ(client.follow_connection(), "Offline");
    }
}

TEST_F(Connecting, SucceedsIfTheCredentialFileIsAFolder)
{
    create_directories(credential_file / "in the way");
    realm->front_door().follow({.games = {}});
    EXPECT_EQ(client.connect(), "Web web-sign-in account Game Native Chat Done");
}

TEST_F(Connecting, TheWatchdogWaitsForTheUserButNotForTheServer)
{
    realm->front_door().follow({.ignored = method::verify_web_credentials});
    client.send(SessionCommand::Connect{});
    auto web = client.await<ClientEvent::WebSignIn>();
    clock.advance(4min);
    inspect::capture_store().clear();
    client.sign_in_on_the_web(std::move(web.request));

    // The ticket is the only message sent meanwhile, so once the capture has a record, the ticket is on its way.
    while (inspect::capture_store().records_since().empty())
        std::this_thread::yield();
    clock.advance(30s);
    EXPECT_THAT(client.follow_connection(),
                testing::ContainsRegex(R"(accepted the connection but never answered the sign-in\.?\) Offline)"));
}

TEST_F(Connecting, AfterASignOutOnlyTheNewConnectionIsCaptured)
{
    client.connect();
    inspect::capture_store().forget_account();
    client.say("last words");
    client.await<sc2::chat::Message>();
    EXPECT_TRUE(inspect::capture_store().records_since().empty());

    client.send(SessionCommand::SignOut{});
    EXPECT_EQ(client.follow_connection(), "Offline");
    EXPECT_TRUE(inspect::capture_store().records_since().empty());
    client.connect();
    EXPECT_FALSE(inspect::capture_store().records_since().empty());
}

TEST_F(Connecting, EventsHaveTheEpochOfTheirCommand)
{
    client.send(SessionCommand::Connect{.epoch = 1});
    client.send(SessionCommand::SignOut{.epoch = 2});
    EXPECT_THAT(client.follow_connection(), testing::EndsWith("Done"));
    EXPECT_EQ(client.last_epoch, 1u);
    EXPECT_EQ(client.follow_connection(), "Offline");
    EXPECT_EQ(client.last_epoch, 2u);
    EXPECT_FALSE(has_credential());
}

TEST_F(Connecting, ASignOutInterruptsTheSignInAndDeletesTheCredential)
{
    sign_in_once();
    realm->front_door().follow({.ignored = method::logon});
    client.send(SessionCommand::Connect{.epoch = 1});
    client.send(SessionCommand::InstallCredential{SecretBytes::copy_of(as_bytes("minted before")).value()});
    client.send(SessionCommand::Connect{.epoch = 1});
    client.await<ClientEvent::Stage>();

    client.sign_out(2);
    EXPECT_FALSE(has_credential());
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_THAT(client.follow_connection(), testing::EndsWith("interrupted) Offline"));
        EXPECT_FALSE(has_credential());
    }
    EXPECT_EQ(client.follow_connection(), "Offline");

    realm->front_door().follow({});
    EXPECT_THAT(client.connect(), testing::EndsWith("Done"));
    EXPECT_TRUE(has_credential());
}

TEST_F(Connecting, ABanFromGeneralDoesNotPreventOtherJoins)
{
    realm->world().intercept([](realm::Visitor& visitor, realm::ChatRequest const& request) {
        auto const* const join = std::get_if<realm::request::Join>(&request);
        if (!join || join->key != Key::general())
            return realm::ChatWorld::Handling::AsUsual;
        visitor.tell(sc2::ChatJoin{.channel_type = 4, .reason = sc2::chat::banned_reason, .token = join->token});
        return realm::ChatWorld::Handling::Swallowed;
    });
    EXPECT_THAT(client.connect({.rejoin = {Key::general(), Key::Private{"den"}}}), testing::EndsWith("Done"));
    EXPECT_EQ(client.await<sc2::chat::ChannelJoined>().key, Key(Key::Private{"den"}));
}

TEST_F(Connecting, AnInvalidConversationDoesNotPreventOtherJoins)
{
    Key const unfit = Key::Private{std::string(200, 'x')};
    EXPECT_THAT(client.connect({.rejoin = {Key::Public{}, unfit, Key::Private{"den"}}}), testing::EndsWith("Done"));
    EXPECT_EQ(client.await<sc2::chat::JoinFailed>().key, unfit);
    EXPECT_EQ(client.await<sc2::chat::ChannelJoined>().key, Key(Key::Private{"den"}));
}

} // namespace
} // namespace session
