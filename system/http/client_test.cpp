/*
 * Sends requests through `NetworkClient` to servers on loopback that run in the same process. The
 * tests of the `Http` fixture share the handler `respond`, which picks its answer by path, and
 * talk to it over HTTPS with an authority made for the test. The last two tests start a bare
 * `net::Server` instead and write the bytes of the answers themselves, which lets them pad heads,
 * add trailers or stop in the middle of a body.
 */
#include "system/http/client.h"

#include "system/http/server.h"
#include "system/interruption.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

#include <thread>

namespace http {
namespace {

using testing::HasSubstr;

// What follows "/to/" becomes the redirect's address, so redirects can be chained: "/to//large"
// leads to "/large", and "/to//to//large" needs two hops. "X-Hop" marks the redirect itself, so a
// test can tell whether its headers end up in the final response.
Response respond(Incoming const& request)
{
    if (request.target.starts_with("/to/"))
        return {302, {{"Location", request.target.substr(4)}, {"X-Hop", "first"}}};
    if (request.target == "/large")
        return {.body = Bytes(100'000, 'x')};
    // The method stands in for the head's first line, so the answer starts with "POST\r\n",
    // followed by the headers as received, an empty line and the body.
    if (request.target == "/echo")
        return {.body = to_bytes(to_string({request.method, request.headers}) + std::string(as_text(request.body)))};
    return {404, {{"Set-Cookie", "a=1"}, {"Set-Cookie", "b=2"}}, to_bytes("no such page")};
}

// The order of the members matters, since each is built from earlier ones: the authority signs the
// server's identity, and the client accepts only what that authority signed. GoogleTest builds a
// new fixture for each test.
class Http : public testing::Test {
protected:
    std::string url(std::string_view path) const
    {
        // The host must be the name in the server's certificate. `net::resolve` maps names that
        // end in ".localhost" to loopback without a lookup.
        return fmt::format("https://web.localhost:{}{}", server.port(), path);
    }

    net::Identity authority = net::make_authority("Test");
    net::Server server = must(serve(0, must(net::issue_identity(authority, {"web.localhost"})), respond));
    NetworkClient client{{authority.certificate_pem}};
};

TEST_F(Http, PostsWithHeadersInOrder)
{
    auto const echo = must(client.send(
        {.method = Method::Post, .url = url("/echo"), .headers = {{"Z", "1"}, {"A", "2"}}, .body = to_bytes("{}")}));
    // Z before A shows that the headers are neither sorted nor regrouped. The "\r\n\r\n" before
    // "{}" is the end of the head.
    EXPECT_THAT(as_text(echo.body), testing::AllOf(testing::StartsWith("POST\r\n"), HasSubstr("Z: 1\r\nA: 2\r\n"),
                                                   testing::EndsWith("\r\n\r\n{}")));
}

TEST_F(Http, AnyStatusIsAResponseWithEveryHeader)
{
    auto const response = must(client.send({.url = url("/missing")}));
    EXPECT_EQ(response.status, 404);
    EXPECT_EQ(as_text(response.body), "no such page");
    // A superset, because the server adds headers of its own, such as "Content-Length".
    EXPECT_THAT(response.headers, testing::IsSupersetOf(Headers{{"Set-Cookie", "a=1"}, {"Set-Cookie", "b=2"}}));
}

TEST_F(Http, FollowsOnlyAllowedAndSafeRedirects)
{
    // `max_redirects` is 0 by default, so the 302 itself comes back.
    EXPECT_EQ(must(client.send({.url = url("/to//large")})).status, 302);

    auto const followed = must(client.send({.url = url("/to//large"), .max_redirects = 1}));
    EXPECT_EQ(followed.body.size(), 100'000u);
    EXPECT_FALSE(find_header(followed.headers, "x-hop"));

    // Two hops with only one allowed give an error, not the second 302.
    EXPECT_FALSE(client.send({.url = url("/to//to//large"), .max_redirects = 1}));
    // One target has a foreign scheme; the other would leave https for http.
    for (auto const* const target : {"/to/file:///etc/passwd", "/to/http://localhost/"})
        EXPECT_THAT(error_text(client.send({.url = url(target), .max_redirects = 1})), HasSubstr("not supported"));
}

TEST_F(Http, RefusesRedirectsFromHttpsToHttp)
{
    // Without an identity the server speaks plain HTTP.
    auto const plain = must(serve(0, std::nullopt, respond));
    auto const start = fmt::format("http://127.0.0.1:{}", plain.port());

    // Going from http to https is allowed.
    EXPECT_TRUE(client.send({.url = start + "/to/" + url("/large"), .max_redirects = 2}));
    // The path goes from http to https and back to http. These are two redirects, which the limit
    // allows, so the error can only come from the last step.
    EXPECT_EQ(error_text(client.send({.url = start + "/to/" + url("/to/" + start + "/large"), .max_redirects = 2})),
              "a redirect from https to http is not supported");
}

TEST_F(Http, PassesTheFinalHeadBeforeTheBody)
{
    // Each callback fails with its own text, so the error tells which one ran first. "302" would
    // mean that the redirect's head was passed on, and "body" that the body came before the head.
    auto const refused = client.send({.url = url("/to//missing"),
                                      .max_redirects = 1,
                                      .on_head = [](Response const& head) { return fail(std::to_string(head.status)); },
                                      .on_body = [](ByteView) { return fail("body"); }});
    EXPECT_EQ(error_text(refused), "404");
}

TEST_F(Http, RefusesUnsafeRequests)
{
    EXPECT_EQ(error_text(client.send({.url = "file:///etc/passwd"})), "only http and https addresses can be fetched");
    // If sent as it is, this value would add a second header, "B: 2".
    EXPECT_EQ(error_text(client.send({.url = url("/"), .headers = {{"A", "1\r\nB: 2"}}})),
              "a header cannot contain a line break");
    // The name leads to loopback, which is not a public address.
    EXPECT_THAT(error_text(client.send({.url = url("/"), .reach = Reach::PublicAddresses})),
                HasSubstr("is not a public address"));
    // This client doesn't know the test's authority, so it must refuse the server's certificate.
    EXPECT_THAT(error_text(NetworkClient().send({.url = url("/")})), HasSubstr("certificate"));
}

TEST_F(Http, StreamsTheBodyUpToItsLimit)
{
    std::size_t streamed = 0;
    // The limit equals the size of the body, which must still pass.
    Request request{.url = url("/large"), .body_limit = 100'000, .on_body = [&](ByteView piece) {
                        streamed += piece.size();
                        return Result<>();
                    }};
    EXPECT_TRUE(must(client.send(request)).body.empty());
    EXPECT_EQ(streamed, 100'000u);

    // Now 99,999 bytes are allowed and the body has one more. The headers have arrived by then, so
    // the failure must say that it happened in the body.
    --request.body_limit;
    auto const failure = client.send(request).error();
    EXPECT_EQ(failure.kind, Error::Kind::TooLarge);
    EXPECT_TRUE(failure.while_reading_body);
}

// The cases enclose the limit from both sides: about 250,000 bytes of header lines must pass, and
// about 280,000 must fail, wherever they appear in the answer.
TEST(HttpHeads, ShareOneSizeLimitWithTrailersInterimRepliesAndRedirects)
{
    auto const repeated = [](int count, std::string const& text) {
        std::string all;
        while (count-- > 0)
            all += text;
        return all;
    };
    // Exactly 1000 bytes: 3 for the name, 995 for the value and 2 for the line end.
    std::string const header = "X: " + std::string(995, 'x') + "\r\n";
    std::string const whole = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
    // Ends after the last chunk's size line, so that trailers can follow. Each case adds the empty
    // line that completes the message.
    std::string const chunked = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n";
    struct Case {
        char const* name;
        std::string answer;
        bool fits = false;
    };
    // A single redirect here has only about 100,000 bytes of headers, so that case fails only if
    // the sizes of successive responses are added up. It leads back to "/" and thus to the same
    // answer, and three rounds exceed the limit before the five allowed redirects run out.
    Case const cases[] = {
        {"head", "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n" + repeated(280, header) + "\r\n"},
        {"trailers", chunked + repeated(280, header) + "\r\n"},
        {"fewer trailers", chunked + repeated(250, header) + "\r\n", true},
        {"interim replies", repeated(280, "HTTP/1.1 103 Early Hints\r\n" + header + "\r\n") + whole},
        {"redirects", "HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\n" + repeated(100, header) + "\r\n"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Answers until reading or writing fails, so it doesn't matter whether the client reuses a
        // connection for the next hop.
        auto const server = must(net::Server::start(0, [&](net::TcpStream stream) {
            while (read_request(stream, hang_limit) && stream.write(as_bytes(c.answer), hang_limit)) {
            }
        }));
        auto const response =
            NetworkClient().send({.url = fmt::format("http://127.0.0.1:{}/", server.port()), .max_redirects = 5});
        EXPECT_EQ(response.has_value(), c.fits);
        // Checks the kind as well, so that a timeout or too many redirects can't pass for the size
        // limit.
        EXPECT_TRUE(response || response.error().kind == Error::Kind::TooLarge) << error_text(response);
    }
}

TEST(HttpStall, AnIncompleteBodyEndsInAnErrorATimeoutOrACancel)
{
    // The server's handler refers to both objects, so they are declared first and destroyed after
    // the server.
    std::stop_source cancel;
    Interruption const interruption;
    auto const server = must(net::Server::start(0, [&](net::TcpStream stream) {
        auto const request = read_request(stream, hang_limit).value_or(Incoming{});
        // Announces 10 bytes but sends 4, so the client is left waiting for 6 more.
        stream.write(as_bytes("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf"), hang_limit);
        if (request.target == "/cancel")
            cancel.request_stop();
        if (request.target == "/interrupt")
            interruption.raise();
        // For "/leave" the handler returns, and the connection ends in the middle of the body.
        // Otherwise this read waits for a second request and so keeps the connection open while
        // the client waits.
        if (request.target != "/leave")
            read_request(stream, net::forever);
    }));
    auto const url = fmt::format("http://127.0.0.1:{}/", server.port());

    NetworkClient const client;
    EXPECT_TRUE(client.send({.url = url + "leave"}).error().while_reading_body);
    EXPECT_TRUE(client.send({.url = url + "stall", .timeout = 100ms}).error().is_timeout());
    // The timeout of an hour leaves only the stall limit to end the request in time.
    EXPECT_TRUE(client.send({.url = url + "stall", .timeout = 1h, .stall_limit = 100ms}).error().is_timeout());
    EXPECT_EQ(client.send({.url = url + "cancel", .timeout = 1h, .stop = cancel.get_token()}).error().kind,
              Error::Kind::Cancelled);
    // Needs a thread of its own, since the coverage lasts until the thread ends. Being declared
    // last, the `jthread` is joined before the client and the server are destroyed.
    std::jthread const covered([&] {
        interruption.cover_this_thread();
        EXPECT_EQ(client.send({.url = url + "interrupt", .timeout = 2min}).error().kind, Error::Kind::Cancelled);
    });
}

} // namespace
} // namespace http
