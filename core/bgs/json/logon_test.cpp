#include "core/bgs/json/logon.h"

#include "core/bgs/json/process_task.h"
#include "core/classic/testing/games.h"
#include "core/wire/testing/scripted_peer.h"
#include "system/crypto.h"
#include "system/strings.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace bgs::json {
namespace {

using classic::aurora_game;
using classic::bgs_game;
using Texts = std::vector<std::string>;

std::string response(int token, std::string const& body = "{}", std::string const& more_header = "")
{
    return R"([{"is_response":true,"token":)" + std::to_string(token) + more_header + "}," + body + "]";
}

std::string told(int method, std::string const& body)
{
    return R"([{"service_hash":2645037419,"method_id":)" + std::to_string(method) + "}," + body + "]";
}

std::string challenge(std::string_view address)
{
    return told(4, R"({"payload_type":"web_auth_url","payload":")" + crypto::base64_encode(as_bytes(address)) + "\"}");
}

std::string const complete = told(1, R"({"error_code":0,"record":{"account_id":"7","battle_tag":"Mira#1",
    "session_key":"a2V5","game_account":[{"id":2,"title_id":3,"region":1}]}})");

/// A connected client, and a server that sends the messages of a script.
struct Door : SignInPort {
    explicit Door(classic::ClassicGame const& game, Texts const& script)
        : connection(peer.websocket(wire::Policy::FrontDoor), game)
    {
        say(response(1, R"({"ciid":"abc","connected_region":2})", R"(,"status":0)"));
        must(connection.connect());
        for (auto const& text : script)
            say(text);
    }

    void say(std::string const& text) { peer.say_frame(wire::frames::Opcode::Text, as_bytes(text)); }
    std::string heard(std::size_t index) const { return std::string(as_text(peer.heard_payloads().at(index))); }
    CoreResult<Logon> log_on() { return json::log_on(connection, context); }

    CoreResult<> delete_credential() override
    {
        story += "deleted ";
        return {};
    }

    CoreResult<SecretBytes> request_web_sign_in(Url page) override
    {
        story += page.host;
        peer.clock.advance(10min);
        return *SecretBytes::copy_of(as_bytes("web"));
    }

    void pause_watchdog(bool) override {}

    wire::ScriptedPeer peer;
    JsonRpcConnection connection;
    SignInContext context{*this, "games.test"};
    std::string story;
};

TEST(JsonLogon, SignsInOnTheWebAfterAChallenge)
{
    Door door(aurora_game, {R"([{"service_hash":1,"method_id":9},{}])", response(99, "{}", R"(,"status":5)"),
                            challenge("https://games.test/in"), complete, response(3),
                            R"([{"is_response":"TRUE","token":"2"},{}])", "never read"});
    door.context.offered_credential = SecretBytes::copy_of(as_bytes("old"));
    auto const logon = must(door.log_on());

    EXPECT_EQ(door.story, "deleted games.test");
    EXPECT_EQ(logon.account_id, 7U);
    EXPECT_EQ(logon.battle_tag, "Mira#1");
    EXPECT_THAT(logon.game_accounts, testing::ElementsAre(GameAccountRef{2, 3, 1}));
    EXPECT_EQ(door.connection.connected_region, 2U);
    EXPECT_EQ(door.heard(0), R"([{"method_id":1,"service_hash":1698982289,"service_id":0,"token":1},)"
                             R"({"use_bindless_rpc":true,"metering_level":"METERING_LEVEL_CATEGORIZED"}])");
    EXPECT_EQ(door.heard(1), R"([{"method_id":1,"service_hash":3224338966,"service_id":0,"token":2},)"
                             R"({"title_id":21297,"platform":"Mac","locale":"enUS","application_version":65559,)"
                             R"("logon_options":{"auth_token":"b2xk"}}])");
    EXPECT_EQ(door.heard(2),
              R"([{"method_id":2,"service_hash":3224338966,"service_id":0,"token":3},{"auth_token":"d2Vi"}])");
}

TEST(JsonLogon, WorksWithoutACredentialAndRequestsOne)
{
    Door door(bgs_game, {response(2), complete, response(3, R"({"auth_token":"bmV3"})"), response(4)});
    EXPECT_EQ(as_text(must(door.log_on()).session_key.value().view()), "key");
    EXPECT_THAT(door.heard(1), testing::EndsWith(R"("application_version":131072}])"));
    EXPECT_EQ(as_text(must(door.connection.generate_auth_token()).view()), "new");
    EXPECT_EQ(door.heard(2),
              R"([{"method_id":3,"service_hash":3224338966,"service_id":0,"token":3},{"title_id":22323}])");
    EXPECT_EQ(door.connection.generate_auth_token().error().detail(), "GenerateAuthToken returned no token");
}

TEST(JsonLogon, ReportsWhyItFailed)
{
    auto const without = [](std::string_view key) { return strings::replace_all(complete, key, "other"); };
    auto const page = challenge("https://a.games.test/");
    std::pair<Texts, char const*> const cases[] = {
        {{response(2, "{}", R"(,"status":3)")}, "Logon failed with status 3"},
        {{response(2, "{}", R"(,"status":-1)")}, "Logon failed with status -1"},
        {{page, response(3, "{}", R"(,"status":4)")}, "VerifyAuthToken failed with status 4"},
        {{"[{},{},{}]"}, "BGS message is not a header/body pair"},
        {{R"([{"service_hash":2645037419,"method_id":4294967297},{}])"}, "AuthenticationListener has no method"},
        {{told(7, "{}")}, "unexpected AuthenticationListener method 7"},
        {{page, page}, "Battle.net issued more than one New challenge"},
        {{told(4, R"({"payload_type":"sms"})")}, "unsupported New challenge type"},
        {{challenge("\xFF")}, "New challenge URL is not UTF-8"},
        {{challenge("http://games.test/")}, "New challenge URL is not trusted"},
        {{challenge("https://mygames.test/")}, "New challenge URL is not trusted"},
        {{strings::replace_all(complete, ":0,", ":12,")}, "New logon failed with error 12"},
        {{without("record")}, "logon completed without a record"},
        {{without("session_key")}, "logon record has no session key"},
        {{strings::replace_all(complete, "a2V5", "aw==")}, "New session key is not 3 bytes"},
        {{without("game_account")}, "logon record has no game accounts"},
        {{without("account_id")}, "logon record has no account id"},
    };
    for (auto const& [script, text] : cases)
        EXPECT_THAT(error_text(Door(bgs_game, script).log_on()), testing::EndsWith(text));

    EXPECT_EQ(error_text(Door(aurora_game, cases[0].first).log_on()),
              "authentication error: Battle.net refused the sign-in (status 3)");
    EXPECT_TRUE(Door(aurora_game, {told(1, R"({"record":{"account_id":1}})"), response(2)}).log_on());
}

TEST(JsonLogon, QueueReportsRestartTheTimeoutButOtherMessagesDoNot)
{
    auto const outcome_after_five = [](std::string const& message) {
        Texts script(5, message);
        script.insert(script.end(), {response(2), complete});
        Door door(aurora_game, script);
        door.peer.time_per_read = 10s;
        return error_text(door.log_on());
    };
    EXPECT_EQ(outcome_after_five(told(2, R"({"state":{"position":4}})")), "(no error)");
    EXPECT_EQ(outcome_after_five(response(99)),
              "transport error: Battle.net held the connection open without answering");
}

std::string task_answer(std::string_view protobuf, std::string_view kind = "blob_value", int copies = 1)
{
    std::string result = R"({"result":[{"name":"client_response","value":)"
                         R"({"string_value":"classic.protocol.v1.aurora.ConnectToServerResponse"}})";
    while (copies-- > 0)
        result += fmt::format(R"(,{{"name":"protobuf","value":{{"{}":"{}"}}}})", kind,
                              crypto::base64_encode(as_bytes(protobuf)));
    return response(2, result + "]}");
}

constexpr std::string_view address_only = "\x0A\x10wss://games.test";
constexpr std::string_view address_and_ticket = "\x0A\x10wss://games.test\x12\x03tic\x18\x05";

CoreResult<classic::ClassicHandoff> hand_off(Door&& door)
{
    door.connection.logged_on = true;
    return request_classic_handoff(door.connection, 1, 2, "games.test");
}

TEST(ProcessTask, RequestsAddressAndTicketOfTheClassicService)
{
    Door door(aurora_game, {task_answer(address_and_ticket, "string_value", 2)});
    auto const handoff = must(hand_off(std::move(door)));
    EXPECT_EQ(handoff.path, "/old");
    EXPECT_EQ(as_text(handoff.ticket.view()), "tic");
    EXPECT_EQ(handoff.shape, "1:bytes(16), 2:bytes(3), 3:varint");

    auto const request = hex("10 B1 A6 01 1A 07 31 2E 30 2E 30 2E 30 20 B4 EC 8C EB 04 28 01 30 02 38 00 42 00");
    EXPECT_EQ(
        door.heard(1),
        R"([{"method_id":1,"service_hash":1572557250,"service_id":0,"token":2},{"attribute":[)"
        R"({"name":"client_request","value":{"string_value":"classic.protocol.v1.aurora.ConnectToServerRequest"}},)"
        R"({"name":"protobuf","value":{"string_value":")" +
            crypto::base64_encode(request) + R"("}},{"name":"server_instance","value":{"string_value":"Release"}}]}])");
}

TEST(ProcessTask, ReportsInvalidResponses)
{
    std::pair<std::string, char const*> const in_both[] = {
        {response(2, "{}", R"(,"status":5)"), "GameUtilities.ProcessTask failed with status 5"},
        {response(2), "ProcessTask has no client_response attribute"},
        {strings::replace_all(task_answer(address_and_ticket), "v1", "v2"), "returned an unexpected response type"},
        {task_answer("", "", 0), "ProcessTask has no protobuf attribute"},
        {task_answer("\x12\x03tic"), "ProcessTask returned no endpoint URL"},
        {task_answer(address_only), "ProcessTask returned no ticket"},
    };
    for (auto const& [answer, text] : in_both) {
        for (auto const* const game : {&aurora_game, &bgs_game})
            EXPECT_THAT(error_text(hand_off(Door(*game, {answer}))), testing::EndsWith(text)) << game->name;
    }
    EXPECT_THAT(error_text(hand_off(Door(bgs_game, {task_answer(address_and_ticket, "string_value")}))),
                testing::EndsWith("ProcessTask protobuf result is not bytes"));
    EXPECT_THAT(error_text(hand_off(Door(bgs_game, {task_answer(address_and_ticket, "blob_value", 2)}))),
                testing::EndsWith("ProcessTask has multiple protobuf attributes"));
}

} // namespace
} // namespace bgs::json
