#include "core/capture/capture_store.h"
#include "core/games/wc3/game.h"
#include "core/games/wc3/offline_cookie.h"
#include "core/session/credential_cache.h"
#include "core/session/testing/wc3_test_bed.h"
#include "system/crypto.h"
#include "system/files.h"
#include "system/overloaded.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Command = SessionCommand;
using testing::EndsWith;
using testing::MatchesRegex;

constexpr auto by_the_web = "Web web-sign-in Game Native Chat account Done";
constexpr auto by_the_cache = "Web Game Native Chat account Done";

struct Wc3Connecting : testing::Test, Wc3TestBed {
    Wc3Connecting()
    {
        realm->wc3_world().intercept([this](realm::ClassicLink& link, classic::ClassicFrame const& request) {
            if (request.header.method != wc3::method::auth_session)
                return false;
            (void)proofs.sender.send(to_bytes(request.body));
            bool const rejects = rejections-- > 0;
            if (rejects)
                link.reply(request.header, {});
            return rejects;
        });
    }
    ~Wc3Connecting() override { realm->wc3_world().intercept({}); }

    std::string connect(ConnectRequest request = {}) { return TestClient(wc3_setup()).connect(std::move(request)); }

    /// The cookie in the oldest AuthSession request that has not been checked yet.
    Bytes offered_cookie()
    {
        auto const proof = proofs.receiver.try_receive().value();
        return to_bytes(proto::find_bytes_field(proof, 10).value_or(ByteView()));
    }

    Environment const home{{{"APPDATA", folder / "home"}}};
    wc3::OfflineCookieStore const cookies{home};
    Channel<Bytes> proofs = Channel<Bytes>::unbounded();
    std::atomic<int> rejections = 0;
};

TEST_F(Wc3Connecting, ARestartNeedsNoWebSignInAndSendsTheLastCookie)
{
    TestClient first(wc3_setup());
    ASSERT_EQ(first.connect(), by_the_web);
    EXPECT_EQ(first.account, (AccountSummary{mira.id, mira.battle_tag, std::nullopt, 1}));
    EXPECT_EQ(offered_cookie(), Bytes());
    auto const cookie = to_bytes(must(cookies.read())->view());

    TestClient second(wc3_setup());
    ASSERT_EQ(second.connect(), by_the_cache);
    EXPECT_EQ(offered_cookie(), cookie);
    EXPECT_NE(to_bytes(must(cookies.read())->view()), cookie);
    EXPECT_THAT(first.follow_connection(), MatchesRegex(R"(\(.+\) Offline)")) << "the second sign-in ends the first";

    second.send(Command::SignOut{});
    EXPECT_EQ(second.follow_connection(), "Offline");
    EXPECT_FALSE(has_credential() || has_cookie());
    EXPECT_EQ(second.connect({.fresh_sign_in = true}), "Web fresh-web-sign-in Game Native Chat account Done");
}

TEST_F(Wc3Connecting, AStaleCredentialIsDeletedBeforeTheWebSignIn)
{
    must(files::replace(credential_file, as_bytes("stale")));
    TestClient client(wc3_setup());
    client.send(Command::Connect{});
    auto web = client.await<ClientEvent::WebSignIn>();
    EXPECT_FALSE(has_credential());
    client.sign_in_on_the_web(std::move(web.request));
    EXPECT_EQ(client.follow_connection(), "Game Native Chat account Done");
}

TEST_F(Wc3Connecting, UnusableStoredFilesDoNotPreventASignIn)
{
    ASSERT_EQ(connect(), by_the_web);
    for (auto const refusal : {realm::OnCredential::RefuseByStatus, realm::OnCredential::RefuseByOutcome}) {
        realm->front_door().follow({.on_credential = refusal});
        EXPECT_EQ(connect(), std::string("Web ") + by_the_web);
    }
    realm->front_door().follow({});

    must(files::replace(cookie_file, {}));
    EXPECT_EQ(connect(), by_the_cache);
    EXPECT_TRUE(must(cookies.read()));
    must(files::replace(credential_file, Bytes(100'000)));
    EXPECT_EQ(connect(), by_the_web);
    EXPECT_EQ(connect(), by_the_cache);

    for (auto const& [file, way] : {std::pair(cookie_file, by_the_cache), {credential_file, by_the_web}}) {
        must(files::remove(file));
        create_directories(file / "in the way");
        EXPECT_EQ(connect(), way);
    }
}

TEST_F(Wc3Connecting, ARefusalOfEveryLogonDoesNotDeleteTheCredential)
{
    ASSERT_EQ(connect(), by_the_web);
    realm->front_door().follow({.logon_error = 12});
    EXPECT_THAT(connect(), EndsWith("Offline"));
    realm->front_door().follow({});
    EXPECT_EQ(connect(), by_the_cache);
}

TEST_F(Wc3Connecting, TriesOtherPublicChannelsAndSucceedsWithoutOne)
{
    std::atomic<int> refusals = 1;
    realm->wc3_world().intercept([&](realm::ClassicLink& link, classic::ClassicFrame const& request) {
        bool const refuses = request.header.method == wc3::method::join_channel && refusals-- > 0;
        if (refuses)
            link.reply(request.header, {}, 5);
        return refuses;
    });
    TestClient client(wc3_setup());
    ASSERT_EQ(client.connect(), by_the_web);
    auto const& second_channel = std::next(realm->wc3_world().stage()->channels().begin())->members;
    EXPECT_TRUE(std::ranges::any_of(second_channel, &realm::Wc3Player::link));

    refusals = 99;
    TestClient banned(wc3_setup());
    banned.send(Command::Connect{});
    EXPECT_EQ(banned.await<ClientEvent::StatusLine>().text,
              "Could not join Clan Recruitment: Battle.net did not let you in.");
    EXPECT_EQ(banned.follow_connection(), "account Done");
}

TEST_F(Wc3Connecting, RetriesARejectedSessionWithoutTheCookieAndThenWithoutTheCredential)
{
    constexpr auto rejected =
        R"( \(authentication error: WC3: Classic AuthSession rejected [^;]*;[^;]*;[^;]*\) Offline)";
    rejections = 1;
    EXPECT_THAT(connect(), MatchesRegex(std::string("Web web-sign-in Game Native") + rejected)) << "nothing was stored";

    rejections = 1;
    EXPECT_EQ(connect(), std::string("Web Game Native ") + by_the_web);

    rejections = 1;
    EXPECT_EQ(connect(), std::string("Web Game Native ") + by_the_cache);

    rejections = 99;
    EXPECT_THAT(connect(),
                MatchesRegex(std::string("Web Game Native Web Game Native Web web-sign-in Game Native") + rejected));
    EXPECT_FALSE(has_cookie());
}

TEST_F(Wc3Connecting, RetriesOnceAfterAWrongAccountAndStoresNothing)
{
    auto const juno = realm::account_named("Juno");
    ASSERT_EQ(connect(), by_the_web);
    auto as_juno = wc3_setup();
    as_juno.name = juno.name;
    EXPECT_EQ(TestClient(std::move(as_juno)).connect({.authoritative_account_id = juno.id}),
              std::string("Web ") + by_the_web);

    must(files::remove(credential_file));
    EXPECT_EQ(connect({.authoritative_account_id = juno.id, .authoritative_battle_tag = juno.battle_tag}),
              fmt::format("Web web-sign-in Web web-sign-in (authentication error: Warcraft III authenticated {} "
                          "({}), but Ombrivantel is signed in as {} ({})) Offline",
                          mira.battle_tag, mira.id, juno.battle_tag, juno.id));
    EXPECT_FALSE(has_credential() || has_cookie());
}

TEST_F(Wc3Connecting, FailsWithoutAGameAccountOrAHostIdentity)
{
    realm->front_door().follow({.games = {ProductKind::Remastered}});
    EXPECT_EQ(connect(), "Web web-sign-in Game (authentication error: logon named no WC3 game account) Offline");

    realm->front_door().follow({});
    create_directories(user_file("host-identity.bin"));
    Host const nameless({});
    auto setup = wc3_setup();
    setup.host = &nameless;
    EXPECT_THAT(
        TestClient(std::move(setup)).connect(),
        MatchesRegex(R"(Web web-sign-in Game Native \(authentication error: WC3 client identity: .+\) Offline)"));
    EXPECT_TRUE(has_credential());
}

/// Must be the first base class, so that no other thread reads the environment while it changes.
struct TraceFile {
    TraceFile() { setenv("OMBRIVANTEL_TRACE_FILE", (trace_folder / "trace").c_str(), 1); }
    ~TraceFile() { unsetenv("OMBRIVANTEL_TRACE_FILE"); }

    TemporaryFolder trace_folder;
};

struct Wc3Secrets : TraceFile, Wc3Connecting {};

TEST_F(Wc3Secrets, AppearInNoTraceOrCapture)
{
    ASSERT_EQ(connect(), by_the_web);
    offered_cookie();
    CredentialCache cache(bgs::credential_cache_path(ProductKind::Warcraft3, home));
    auto const credential = must(cache.load()).value();
    ASSERT_EQ(connect(), by_the_cache);

    auto seen = must(files::read_text(trace_folder / "trace"));
    EXPECT_THAT(seen,
                testing::HasSubstr(fmt::format("[W3] account battletag=Some(\"{}\") region=Some(1)", mira.battle_tag)));
    for (auto const& record : inspect::capture_store().records_since())
        seen +=
            std::visit(Overloaded{[](inspect::HttpCapture const& http) {
                                      return http::to_string({http.target, http.headers}).append(as_text(http.body));
                                  },
                                  [](auto const& other) { return std::string(as_text(other.bytes)); }},
                       *record.traffic);

    auto const proof = proofs.receiver.try_receive().value();
    auto const field = [](ByteView message, std::uint32_t number) {
        return proto::find_bytes_field(message, number).value();
    };
    auto const session = field(proof, 2);
    for (auto const secret :
         {credential.view(), field(proof, 1), field(proof, 10), field(session, 1), field(session, 8)})
        for (auto const& spelling : {std::string(as_text(secret)), to_hex(secret), crypto::base64_encode(secret)})
            EXPECT_EQ(seen.find(spelling), seen.npos);
}

} // namespace
} // namespace session
