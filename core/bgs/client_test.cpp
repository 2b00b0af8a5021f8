#include "core/bgs/client.h"

#include "core/bgs/account.h"
#include "core/bgs/testing/scripted_server.h"

#include <gtest/gtest.h>

namespace bgs {
namespace {

struct Rpc : testing::Test, ScriptedServer {
    std::string outcome_of_call()
    {
        auto const answer = generate_web_credentials(client, ProductKind::StarCraft2);
        return answer ? std::string(as_text(answer->view())) : answer.error().detail();
    }

    Bytes const credential_ok = hex("0a 02 6f 6b");
};

TEST_F(Rpc, EncodesCallsAndEchoResponses)
{
    respond(0);
    must(client.connect_and_bind());
    EXPECT_EQ(client.next_token, 1u);

    respond(1, hex("0a 00"));
    must(get_account_state(client, {.session_key = *SecretBytes::copy_of(hex("01"))}));

    notify(method::echo, hex("09 0807060504030201 1a 03 616263"));
    notify(method::echo, hex("1a 00"));
    notify(method::echo);
    respond(2, credential_ok);
    EXPECT_EQ(outcome_of_call(), "ok");

    EXPECT_EQ(peer.heard_payloads(), (std::vector{
                                         hex("000b 0800 1001 1800 5d91694465 1801"),
                                         hex("000b 0800 101e 1801 5d9108da62 5206 1001 3001 4001"),
                                         hex("000b 0800 1008 1802 5d01fcec0d 0d32530000"),
                                         hex("0005 08fe01 1809 090807060504030201 1203616263"),
                                         hex("0005 08fe01 1809 1200"),
                                         hex("0005 08fe01 1809"),
                                     }));
}

TEST_F(Rpc, CallsFailBeforeConnectSucceeds)
{
    notify(method::echo);
    EXPECT_EQ(client.connect_and_bind().error().detail(), "server did not answer ConnectionService.Connect");
    say({.service_id = response_service_id, .status = 3});
    EXPECT_EQ(client.connect_and_bind().error().detail(), "ConnectionService.Connect failed: 3 (DENIED)");

    EXPECT_EQ(outcome_of_call(), "establish must succeed before GenerateWebCredentials");
    EXPECT_EQ(client.next_token, 1u);
}

TEST_F(Rpc, ReportsUnexpectedAndFailedResponses)
{
    std::string const call = "AuthenticationService.GenerateWebCredentials";
    std::vector<ErrorInfo> const causes{{.status = 3, .service_hash = 0x0decfc01, .method_id = 8},
                                        {.status = 10, .service_hash = 0x62da0891, .method_id = 30}};
    std::pair<Header, std::string> const cases[] = {
        {Header::request({service::connection, 5}, 1),
         "unexpected callback during " + call + ": service=Some(1698982289) method=Some(5)"},
        {{}, "unexpected callback during " + call + ": service=None method=None"},
        {Header::response(5), "unexpected response token during " + call + ": 5"},
        {{.service_id = 254, .token = 1, .status = 12345}, call + " failed: 12345 (UNKNOWN)"},
        {{.service_id = 254, .token = 1, .status = 3, .error = causes},
         call + " failed: 3 (DENIED); nested errors: status=3 service=0x0decfc01 method=8, "
                "status=10 service=0x62da0891 method=30"},
        {{.service_id = 254, .method_id = 3, .token = 1, .error = causes, .service_hash = service::connection},
         "GenerateWebCredentials returned no credential"},
    };
    establish();
    for (auto const& [header, text] : cases) {
        client.next_token = 1;
        say(header);
        EXPECT_EQ(outcome_of_call(), text);
    }
}

TEST_F(Rpc, RejectsMalformedMessages)
{
    std::pair<char const*, char const*> const cases[] = {
        {"82 01 00", "BGS websocket message has no header prefix"},
        {"82 02 0000", "BGS websocket header is truncated"},
        {"82 06 0005 08fe0118", "BGS websocket header is truncated"},
        {"82 06 0002 2803 0102", "BGS websocket body length mismatch"},
        {"81 01 61", "BGS websocket received a text message"},
        {"88 00", "BGS websocket received a close frame"},
    };
    establish();
    for (auto const& [frame, text] : cases) {
        peer.say(hex(frame));
        EXPECT_EQ(outcome_of_call(), text);
    }
}

TEST_F(Rpc, EchoRequestsDoNotExtendTheTimeout)
{
    establish();
    peer.time_per_read = 10s;
    for (int i = 0; i < 3; ++i)
        notify(method::echo);
    respond(1, credential_ok);
    EXPECT_EQ(outcome_of_call(), "Battle.net held the connection open without answering");
}

TEST_F(Rpc, RejectsExhaustedTokensAndOversizedHeaders)
{
    establish();
    client.next_token = 4'294'967'295;
    EXPECT_EQ(outcome_of_call(), "BGS request token exhausted");
    EXPECT_TRUE(peer.heard.empty());

    constexpr std::size_t rest_of_header = 9;
    EXPECT_EQ(must(frame_message({.client_record = Bytes(65'535 - rest_of_header)}, {})).size(), 2u + 65'535);
    EXPECT_EQ(error_text(frame_message({.client_record = Bytes(65'536 - rest_of_header)}, {})),
              "bgs protocol error: RPC header exceeds the 16-bit frame prefix");
}

TEST(AccountSummary, OnlyTheFirstRecordOfAGameHasItsGameAccountCount)
{
    AccountState const state{
        .game_level_info = {{.is_trial = true, .name = "StarCraft II", .program = 0x5332},
                            {.name = "nameless program"},
                            {.program = 0x5733},
                            {.program = 0x5332}},
        .game_accounts = {{.handle = {{.program = 0x5332}, {.program = 0x5331}}}, {.handle = {{.program = 0x5332}}}},
    };
    EXPECT_EQ(summarize(state).programs,
              (std::vector<ProgramSummary>{
                  {"StarCraft II", 2, 0x5332, true}, {{}, 0, 0x5733}, {{}, 0, 0x5332}, {{}, 1, 0x5331}}));
}

} // namespace
} // namespace bgs
