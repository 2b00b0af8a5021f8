/*
 * Runs whole sign-ins against a scripted server. A test queues the server's messages in an
 * `Attempt`, then calls `outcome`, which works through them and returns the BattleTag or the
 * error's text. The port records its calls as words in `story`, so tests can check their order.
 * The logon request has token 1 and the ticket's request token 2, and the scripts answer by these
 * numbers.
 */
#include "core/bgs/sign_in.h"

#include "core/bgs/testing/scripted_server.h"
#include "core/bgs/testing/watched_port.h"

#include <gtest/gtest.h>

namespace bgs {
namespace {

SecretBuffer challenge(std::string_view url)
{
    return proto::encode(ChallengeExternalRequest{.payload_type = "web_auth_url", .payload = to_bytes(url)});
}

// One byte is enough for the key, since the sign-in only requires that it isn't empty.
SecretBuffer result_for(std::string battle_tag)
{
    return proto::encode(LogonResult{.battle_tag = battle_tag, .session_key = SecretBuffer{1}});
}

// Connects on construction, because `bgs_sign_in` requires an established connection.
struct Attempt : ScriptedServer {
    Attempt() { establish(); }

    /// Returns the user's BattleTag, or the error's text.
    std::string outcome()
    {
        // A script that succeeds must supply a BattleTag, or `value` throws.
        auto const session = bgs_sign_in(client, context);
        return session ? session->battle_tag.value() : session.error().detail();
    }

    WatchedPort port;
    // The capital letter checks that the domain is compared without regard to case.
    SignInContext context{port, "Account.example"};
};

TEST(SignIn, IdentifiesTheClientForEachGame)
{
    auto const logon = [](ProductKind product, std::optional<SecretBytes> const& credential) {
        return to_hex(proto::encode(bgs_logon_request(product, credential)));
    };
    auto const sdk = to_hex(as_bytes("Battle.net Game Service SDK v1.48.2 \"cf68e241e0\"/104 (Jul 14 2026 19:45:54)"));
    std::string const platform_and_locale = "12044d6336341a04656e5553";
    // The byte 4b is the SDK text's length, 75. The 3000 shows that version 0 is sent and not left
    // out.
    EXPECT_EQ(logon(ProductKind::StarCraft2, {}), "0a025332" + platform_and_locale + "2a4b" + sdk + "30005001");
    // There is no version text here, and 978004 is the varint of 0x10017.
    EXPECT_EQ(logon(ProductKind::Remastered, {}), "0a025331" + platform_and_locale + "309780045001");
    EXPECT_EQ(logon(ProductKind::Warcraft3, SecretBytes::copy_of(hex("abcd"))),
              "0a025733" + platform_and_locale + "3080800850016202abcd");
}

TEST(SignIn, IgnoresIrrelevantMessagesAndKeepsTheLastResult)
{
    Attempt attempt;
    // Comes before the response to the logon request, so the sign-in must go on and let the second
    // result replace it.
    attempt.notify(method::on_logon_complete, result_for("First#1"));
    // A lone ff isn't a valid message, which shows that the report's body isn't decoded.
    attempt.notify(method::on_logon_queue_update, hex("ff"));
    attempt.notify(method::on_external_challenge_result);
    // No request has token 77.
    attempt.respond(77);
    // Holds only the second half of the entity id, so the first half stays 0.
    attempt.notify(method::on_game_account_selected, hex("12 09 11 0700000000000000"));
    attempt.notify(method::on_logon_complete, result_for("Second#2"));
    // With a result already there, this last answer ends the loop.
    attempt.respond(1);

    EXPECT_EQ(attempt.outcome(), "Second#2");
    EXPECT_EQ(attempt.client.selected_game_account, (EntityId{0, 7}));
    EXPECT_EQ(attempt.peer.heard_payloads().size(), 1u) << "callbacks get no answer";
}

TEST(SignIn, ReportsErrorsInCallbacks)
{
    struct Case {
        Method callback;
        Bytes body;
        char const* text;
    };
    // Bodies are raw bytes where a field must be present but odd: 4a 00 is a session key of length
    // 0, and 10 00 is an explicit `false`. An empty body has error code 0, so it gets as far as
    // the missing key.
    Case const cases[] = {
        {method::on_logon_complete, hex("08 07"), "Battle.net authentication failed: 7"},
        {method::on_logon_complete, {}, "LogonResult has no session key"},
        {method::on_logon_complete, hex("4a 00"), "secret byte string cannot be empty"},
        {method::on_logon_update, hex("08 05"), "Battle.net logon update failed: 5"},
        {method::on_game_account_selected, hex("08 02"), "Battle.net game-account selection failed: 2"},
        {method::on_external_challenge_result, hex("10 00"), "Battle.net rejected the external challenge"},
        {method::on_external_challenge, {}, "unsupported external challenge None"},
        {method::on_external_challenge, hex("12 01 78"), R"(unsupported external challenge Some("x"))"},
        {method::on_external_challenge, to_bytes("\x12\x0cweb_auth_url"), "external challenge has no payload"},
        {method::on_external_challenge, to_bytes(challenge("\xff")), "web authentication URL is not UTF-8"},
        {{1, 2}, {}, "unexpected authentication callback service=Some(1) method=Some(2)"},
    };
    for (auto const& c : cases) {
        Attempt attempt;
        attempt.notify(c.callback, c.body);
        EXPECT_EQ(attempt.outcome(), c.text);
    }
}

TEST(SignIn, ShowsOnlySecurePagesBelowTheAccountDomain)
{
    // The first URL fails on its scheme, the others on their host. The account domain stands
    // alone, lacks the dot before it, or is followed by another domain. In the last three, "evil"
    // is the real host and the domain sits in the user info, path or fragment.
    for (auto const* const url : {"http://eu.account.example/", "https://account.example/", "https://xaccount.example/",
                                  "https://eu.account.example.evil/", "https://eu.account.example@evil/",
                                  "https://evil\\.account.example/", "https://evil#.account.example"}) {
        Attempt attempt;
        attempt.notify(method::on_external_challenge, challenge(url));
        EXPECT_EQ(attempt.outcome(), "Battle.net returned an unexpected authentication URL") << url;
        // The URL is refused before the port is called at all.
        EXPECT_EQ(attempt.port.story, "");
    }
}

TEST(SignIn, WaitsForTheUserWithoutATimeout)
{
    Attempt attempt;
    attempt.context.offered_credential = SecretBytes::copy_of(as_bytes("stale"));
    attempt.port.user = [&](Url const& page) {
        EXPECT_EQ(page.to_string(), "https://eu.account.example/login");
        // The hour passes inside the callback. The next deadline is computed only after it
        // returns, so the sign-in doesn't time out.
        attempt.peer.clock.advance(1h);
        return make_secret(as_bytes("T"));
    };
    attempt.respond(1);
    // The space, capitals, default port and dot segments must all be gone from the page that the
    // user sees.
    attempt.notify(method::on_external_challenge, challenge(" HTTPS://EU.Account.example:443/a/../login"));
    attempt.notify(method::on_logon_complete, result_for("Mira#1"));
    // The result is already there, but the ticket's request is still open, so this late refusal
    // fails the sign-in.
    attempt.say({.service_id = response_service_id, .token = 2, .status = 10});

    EXPECT_EQ(attempt.outcome(), "authentication RPC failed: 10 (NO_AUTH)");
    EXPECT_EQ(attempt.port.story, "delete pause ask resume ");
    EXPECT_TRUE(attempt.context.web_sign_in_used && attempt.context.cached_credential_discarded);
    // The header has 11 bytes: service 0, method 7, token 2 and the service hash. The body is the
    // ticket "T".
    EXPECT_EQ(attempt.peer.heard_payloads().back(), hex("000b 0800 1007 1802 5d01fcec0d 0a0154"));
}

TEST(SignIn, RejectsASecondWebChallenge)
{
    Attempt attempt;
    attempt.port.user = [](Url const&) { return make_secret(as_bytes("T")); };
    for (int i = 0; i < 2; ++i)
        attempt.notify(method::on_external_challenge, challenge("https://eu.account.example/"));
    EXPECT_EQ(attempt.outcome(), "Battle.net issued more than one web challenge");
    // The page was shown once, and nothing was deleted because no credential was offered.
    EXPECT_EQ(attempt.port.story, "pause ask resume ");
}

TEST(SignIn, CallbacksRestartTheTimeoutButEchoesDoNot)
{
    for (auto const filler : {method::on_logon_queue_update, method::echo}) {
        Attempt attempt;
        // A single read fits within the timeout, but five in a row don't. Echoes therefore run
        // into it, while each queue report starts it anew.
        attempt.peer.time_per_read = 20s;
        for (int i = 0; i < 5; ++i)
            attempt.notify(filler);
        attempt.respond(1);
        attempt.notify(method::on_logon_complete, result_for("Mira#1"));
        EXPECT_EQ(attempt.outcome(), filler == method::echo
                                         ? "Battle.net accepted the connection but never answered the sign-in"
                                         : "Mira#1");
        // Queue reports also restart the port's watchdog, which echoes leave alone.
        EXPECT_EQ(attempt.port.story.starts_with("resume "), filler != method::echo);
    }
}

} // namespace
} // namespace bgs
