#include "core/bgs/front_door.h"

#include "core/bgs/account.h"
#include "core/bgs/handoff_request.h"
#include "core/bgs/testing/watched_port.h"
#include "core/capture/capture_store.h"
#include "core/wire/connect.h"
#include "realm/front_door/front_door.h"
#include "realm/testing/web_user.h"
#include "system/folders.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

namespace bgs {
namespace {

using realm::Framing;
using testing::HasSubstr;
using testing::Not;

constexpr std::string_view seed = "a seed for the native session that is just sixty-four bytes long";

NativeHandoff hand_off(realm::Account const& account)
{
    return {"127.0.0.1:1", must(make_secret(as_bytes(seed))), account.game_account_name, account.mail,
            must(make_secret(as_bytes("native logon response")))};
}

/// Runs the client against the realm's front door, over TLS.
struct AtTheFrontDoor : testing::Test {
    AtTheFrontDoor()
    {
        port.user = [this](Url const& page) {
            auto given = realm::sign_in_on_the_web(page, "Mira", premises.profile());
            ticket = given ? as_text(given->view()) : "";
            return given;
        };
    }

    CoreResult<BgsClient> connect()
    {
        return open_front_door(premises.profile(), ProductKind::StarCraft2, 60s, real_clock(), secure_random());
    }

    CoreResult<LogonSession> sign_in(BgsClient& client, std::optional<SecretBytes> credential = {})
    {
        port.story.clear();
        SignInContext context{port, must(premises.profile().text(service_field::account_domain)),
                              std::move(credential)};
        return bgs_sign_in(client, context);
    }

    std::string refusal()
    {
        auto client = connect();
        return client ? error_text(sign_in(*client)) : error_text(client);
    }

    TemporaryFolder folder;
    realm::Premises premises = must(realm::Premises::open(folder.path()));
    std::unique_ptr<realm::FrontDoor> door = must(realm::FrontDoor::open(premises, folders::resources(), {hand_off}));
    realm::Account const mira = realm::account_named("Mira");
    WatchedPort port;
    std::string ticket;
};

TEST_F(AtTheFrontDoor, ACachedCredentialReplacesTheWebSignIn)
{
    for (auto const& script : {realm::FrontDoorScript{},
                               {.framing = Framing::Joined, .result_first = true},
                               {.echo_interval = 5ms, .framing = Framing::Split}}) {
        SCOPED_TRACE(int(script.framing));
        door->follow(script);

        auto first = must(connect());
        EXPECT_EQ(must(sign_in(first)).battle_tag, mira.battle_tag);
        EXPECT_EQ(port.story, "pause ask resume ");
        auto credential = must(generate_web_credentials(first, ProductKind::StarCraft2));

        auto second = must(connect());
        auto const session = must(sign_in(second, std::move(credential)));
        EXPECT_EQ(port.story, "");
        EXPECT_EQ(session.account_id.value().low, mira.id);
        EXPECT_EQ(must(get_account_state(second, session)).programs,
                  (std::vector<ProgramSummary>{{"StarCraft II", 1, 0x5332},
                                               {"StarCraft: Remastered", 1, 0x5331},
                                               {"Warcraft III: Reforged", 1, 0x5733}}));
        EXPECT_EQ(must(request_native_handoff(second, session)).account_mail, mira.mail);
        must(second.close());
    }
}

TEST_F(AtTheFrontDoor, ACredentialOfAnotherGameLeadsToTheWebSignIn)
{
    auto first = must(connect());
    must(sign_in(first));
    auto second = must(connect());
    must(sign_in(second, must(generate_web_credentials(first, ProductKind::Warcraft3))));
    EXPECT_EQ(port.story, "delete pause ask resume ");
}

TEST_F(AtTheFrontDoor, ReportsWhyTheSignInWasRefused)
{
    std::pair<realm::FrontDoorScript, char const*> const cases[] = {
        {{.logon_error = 7}, "server rejected the request: Battle.net authentication failed: 7"},
        {{.denied = method::logon}, "server rejected the request: authentication RPC failed: 3 (DENIED)"},
        {{.denied = method::connect}, "server rejected the request: ConnectionService.Connect failed: 3 (DENIED)"},
        {{.wrong_accept_key = true},
         "transport error: BGS websocket handshake failed: the answer has an invalid Sec-WebSocket-Accept"},
        {{.other_sub_protocol = "other"}, "transport error: Battle.net selected an unexpected websocket subprotocol"},
    };
    for (auto const& [script, text] : cases) {
        door->follow(script);
        EXPECT_EQ(refusal(), text);
    }

    door->follow({});
    port.user = [](Url const&) { return make_secret(as_bytes("web-4d697261-00-forged")); };
    EXPECT_EQ(refusal(), "server rejected the request: Battle.net authentication failed: 3");
}

TEST_F(AtTheFrontDoor, CancellingTheWebSignInEndsTheSignIn)
{
    port.user = [](Url const&) { return fail(CoreError::Authentication, "Battle.net authentication was cancelled"); };
    EXPECT_EQ(refusal(), "authentication error: Battle.net authentication was cancelled");
    EXPECT_EQ(port.story, "pause ask resume ");
}

TEST_F(AtTheFrontDoor, TheSignInTimesOutDespiteEchoRequests)
{
    for (Duration const echo_interval : {Duration(1h), Duration(1ms)}) {
        door->follow({.echo_interval = echo_interval, .ignored = method::logon});
        auto client = must(connect());
        client.response_timeout = 100ms;
        EXPECT_EQ(error_text(sign_in(client)),
                  "server rejected the request: Battle.net accepted the connection but never answered the sign-in");
    }
}

TEST_F(AtTheFrontDoor, InvalidCertificatesAreRejectedUnderBothWebSocketPolicies)
{
    auto const port_number = must(premises.profile().port(service_field::front_door_port));
    auto const outcome = [&](char const* host, wire::Policy policy, net::TrustRoots roots) {
        return error_text(wire::connect_websocket(host, port_number, 60s,
                                                  {"/", std::string(realm::rpc_sub_protocol), policy, roots}));
    };
    auto const roots = must(premises.profile().trust_roots());
    EXPECT_EQ(outcome(realm::host::front_door, wire::Policy::ClassicEdge, roots), "(no error)");
    EXPECT_THAT(outcome("other.localhost", wire::Policy::ClassicEdge, roots),
                HasSubstr("transport error: TLS handshake failed: certificate refused"));
    EXPECT_THAT(outcome(realm::host::front_door, wire::Policy::FrontDoor, {}),
                HasSubstr("transport error: BGS websocket handshake failed: certificate refused"));
}

TEST_F(AtTheFrontDoor, TheCaptureContainsNoSecrets)
{
    inspect::capture_store().clear();
    auto first = must(connect());
    must(sign_in(first));
    auto const credential = must(generate_web_credentials(first, ProductKind::StarCraft2));
    auto second = must(connect());
    auto const session = must(sign_in(second, credential.clone()));
    must(request_native_handoff(second, session));

    std::string captured;
    std::vector<std::optional<std::uint16_t>> http_statuses;
    for (auto const& record : inspect::capture_store().records_since()) {
        if (auto const* const message = std::get_if<inspect::BgsCapture>(record.traffic.get())) {
            EXPECT_TRUE(split_message(message->bytes));
            EXPECT_TRUE(message->rpc_identity);
            captured += as_text(message->bytes);
        } else {
            http_statuses.push_back(std::get<inspect::HttpCapture>(*record.traffic).status);
        }
    }
    EXPECT_THAT(http_statuses, testing::ElementsAre(std::nullopt, 101, std::nullopt, 101));
    EXPECT_THAT(captured, HasSubstr(mira.battle_tag));
    EXPECT_THAT(captured, HasSubstr("logon_response"));
    for (auto const secret : {std::string_view(ticket), as_text(credential.view()), as_text(session.session_key.view()),
                              seed, std::string_view("native logon response")})
        EXPECT_THAT(captured, Not(HasSubstr(std::string(secret))));
}

TEST_F(AtTheFrontDoor, ARestartedRealmKeepsItsAddressAndCredentials)
{
    auto first = must(connect());
    must(sign_in(first));
    auto credential = must(generate_web_credentials(first, ProductKind::StarCraft2));
    must(premises.publish());

    door.reset();
    auto restarted = must(realm::Premises::open(folder.path()));
    door = must(realm::FrontDoor::open(restarted, folders::resources(), {hand_off}));

    auto second = must(connect());
    EXPECT_EQ(must(sign_in(second, std::move(credential))).battle_tag, mira.battle_tag);
    EXPECT_EQ(port.story, "");
}

} // namespace
} // namespace bgs
