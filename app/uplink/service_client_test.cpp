/*
 * Tests the rules for endpoints, then runs the client against a test service that records its
 * requests and gives whatever answer a test sets. The tests look at both sides of an exchange: the
 * service must receive the token, while the captured traffic must not contain it. Tables pair
 * replies with the error that each must lead to.
 */
#include "app/uplink/service_client.h"

#include "app/uplink/testing/watched_service.h"
#include "core/capture/capture_store.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using Kind = LiveRequestError::Kind;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

TEST(LiveEndpoint, MustBeHttpsOrLoopback)
{
    // The second text is either the accepted endpoint or the error. In the fifth case, localhost
    // is a user name and the host is example.org. The last value isn't valid UTF-8, so the
    // profile's endpoint is used, without its slash.
    std::pair<std::string, std::string> const cases[] = {
        {"http://localhost:8080///", "http://localhost:8080"},
        {"HTTP://[::1]:1", "HTTP://[::1]:1"},
        {"https://live.example.org/a", "https://live.example.org/a"},
        {"http://127.0.0.2", "plain http endpoints are only allowed toward loopback"},
        {"http://localhost@example.org", "plain http endpoints are only allowed toward loopback"},
        {"ws://localhost", "unsupported endpoint scheme ws"},
        {"\xFF", "https://profile.example.org"},
    };
    auto const chosen = [](std::string const& value) {
        auto const endpoint =
            live_endpoint(Environment({{"OMBRIVANTEL_LIVE_ENDPOINT", value}}), "https://profile.example.org/");
        return endpoint ? *endpoint : endpoint.error().text;
    };
    for (auto const& [value, expected] : cases)
        EXPECT_EQ(chosen(value), expected);
    // Without its slash the value is empty. It still counts as chosen, so it fails instead of
    // giving way to the profile.
    EXPECT_THAT(chosen("/"), StartsWith("bad endpoint : "));
    EXPECT_THAT(error_text(live_endpoint(Environment(Environment::Variables{}), "")), HasSubstr("no live_endpoint"));
}

struct ServiceClient : testing::Test, WatchedService {
    // The store may still hold the traffic of earlier tests.
    ServiceClient() { inspect::capture_store().clear(); }

    /// The headers and bodies of all captured messages, as the protocol viewer would show them.
    static std::string captured()
    {
        std::string text;
        for (auto const& record : inspect::capture_store().records_since()) {
            auto const& message = std::get<inspect::HttpCapture>(*record.traffic);
            text.append(http::to_string({"", message.headers})).append(as_text(message.body));
        }
        return text;
    }

    // Must stay above `client`, which keeps a reference to it.
    http::NetworkClient const web;
    LiveServiceClient const client{web, realm->live().endpoint(), 120s};
    // A token that the service never issued, so its usual answer is a refusal.
    SecretBytes const token = *SecretBytes::copy_of(as_bytes("s3cret"));
};

TEST_F(ServiceClient, SendsTheTokenButRedactsItInCapturedTraffic)
{
    auto const feed = must(client.register_feed());
    std::string const issued(as_text(feed.token.view()));
    EXPECT_TRUE(client.post_events(feed.token, R"({"v":1,"session":{"id":"a"},"events":[]})"));

    // The registration comes first and carries no authorization, since there is no token yet. The
    // batch comes second.
    auto const seen = requests();
    EXPECT_EQ(as_text(seen.at(0).body), R"({"product":"sc2","client_version":")" OMBRIVANTEL_VERSION R"("})");
    EXPECT_FALSE(http::find_header(seen.at(0).headers, "Authorization"));
    EXPECT_EQ(http::find_header(seen.at(1).headers, "Authorization"), "Bearer " + issued);
    EXPECT_THAT(captured(), HasSubstr(R"("token":"<redacted>","url":")" + feed.url));
    EXPECT_THAT(captured(), HasSubstr("Authorization: <redacted>"));
    EXPECT_THAT(captured(), Not(HasSubstr(issued)));
    // Nothing overrides the answer here, so this is the service's own verdict on an unknown token.
    EXPECT_EQ(client.post_events(token, "{}").error().kind, Kind::Unauthorized);

    // Repeats the token inside a header, where redaction has to find it in the middle of a value.
    answer_with(http::Response{401, {{"WWW-Authenticate", "Bearer error_description=\"s3cret has expired\""}}});
    EXPECT_FALSE(client.post_events(token, "{}"));
    EXPECT_THAT(captured(), HasSubstr("\"<redacted> has expired\""));
}

TEST_F(ServiceClient, ClassifiesFailures)
{
    struct Case {
        int status;
        std::string body;
        Kind kind;
        std::string message;
    };
    // The body of the 404 is cut at 200 bytes, which is after the first half of the first é, so a
    // replacement character ends the message. The last case has a good status but exceeds the
    // limit of 65536 bytes, and so counts as a failed read.
    Case const cases[] = {
        {302, "", Kind::Redirected, "endpoint redirects (HTTP 302); use the final URL"},
        {400, "who is s3cret?", Kind::Rejected, "HTTP 400: who is <redacted>?"},
        {403, "", Kind::Unauthorized, ""},
        {404, std::string(199, 'a') + "éé", Kind::Rejected, "HTTP 404: " + std::string(199, 'a') + "�"},
        {408, "", Kind::Transient, "HTTP 408"},
        {429, "", Kind::Transient, "HTTP 429"},
        {503, "busy", Kind::Transient, "HTTP 503"},
        {200, std::string(70'000, 'a'), Kind::Transient, "read: the response is larger than 65536 bytes"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.status);
        // The Location header comes with each status, but only the 302 is reported as a redirect.
        answer_with(http::Response{c.status, {{"Location", "/elsewhere"}}, to_bytes(c.body)});
        auto const posted = client.post_events(token, "{}");
        ASSERT_FALSE(posted);
        EXPECT_EQ(posted.error().kind, c.kind);
        EXPECT_EQ(posted.error().message, c.message);
    }
    EXPECT_THAT(captured(), Not(HasSubstr("s3cret")));

    // With the service gone the request can't be delivered, which gives "send" and not "read" as
    // the failed step.
    realm.reset();
    EXPECT_THAT(client.post_events(token, "{}").error().message, StartsWith("send: "));
}

TEST_F(ServiceClient, ReportsWhyARegistrationFailed)
{
    // Several bodies make the token hard to find: a space before the colon, an escaped quote
    // within the value, a string that never closes, and a copy under another key and in the url.
    // All must fail with the given text, which quotes no value from the reply.
    std::tuple<int, std::string_view, std::string_view> const cases[] = {
        {401, "", "registration refused"},
        {500, "", "HTTP 500"},
        {200, "{}", "bad registration response: missing field `feed` at line 1 column 2"},
        {200, R"({"feed":{"id":"","token" : "a\"s3cret"}})",
         "bad registration response: missing field `url` at line 1 column 39"},
        {200, R"({"feed":{"token":"s3cret)",
         "bad registration response: unexpected end of the text at line 1 column 24"},
        {200, R"({"feed":{"id":"","token":"","url":""}})", "bad registration response: the token is empty"},
        {200, R"({"feed":{"id":"","token":"s3cret","url":"http://a/\n\n  http://b"}})",
         "bad registration response: the url is no web address"},
        {200, R"({"feed":{"id":"","secret":"s3cret","token":"s3cret","url":"file://s3cret"}})",
         "bad registration response: the url is no web address"},
    };
    for (auto const& [status, body, expected] : cases) {
        answer_with(http::Response{status, {}, to_bytes(body)});
        EXPECT_EQ(error_text(client.register_feed()), expected);
    }
    // Checked after all the cases, so one token left in any captured reply fails the test.
    EXPECT_THAT(captured(), Not(HasSubstr("s3cret")));
}

} // namespace
} // namespace app
