/*
 * Tests picture downloads against a real HTTP server on this machine, first by calling
 * download_picture() directly and then through a conversation window. The server counts requests
 * and holds some answers back behind latches, so the tests can tell what was fetched, how often,
 * and what was still running. LoopbackWeb lifts the limit to public addresses and counts the
 * requests under way on the client's side.
 */
#include "app/pictures/picture_download.h"
#include "app/testing/scripted_client.h"
#include "system/http/server.h"
#include "system/testing/results.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

#include <atomic>
#include <latch>

namespace app {
namespace {

using testing::HasSubstr;

/// An animation of two pixels that are red for 50 ms and blue for 200 ms.
Bytes const blinking =
    hex("524946468400000057454250565038580a00000002000000010000000000414e494d06000000ffffffff0000414e"
        "4d4628000000000000000000010000000000320000025650384c0f0000002f010000000710fd8ffe0722a2ff0100"
        "414e4d4628000000000000000000010000000000c80000005650384c0f0000002f010000000710d1fffe0722a2ff"
        "0100");

/// Allows requests to the test's own server, which has no public address.
struct LoopbackWeb : http::Client {
    Result<http::Response, http::Failure> send(http::Request const& request) const override
    {
        auto anywhere = request;
        anywhere.reach = http::Reach::Anywhere;
        anywhere.timeout = 1h; // No request in these tests may end by its timeout.
        ++under_way;
        auto response = http::NetworkClient().send(anywhere);
        --under_way;
        return response;
    }

    // Atomic because downloads call send() from several threads, and mutable because send() is
    // const.
    mutable std::atomic<int> under_way = 0;
};

struct PictureServer {
    // Runs before the members are destroyed, so stalled answers are released before the server
    // goes.
    ~PictureServer() { test_has_ended.count_down(); }

    http::Response answer(std::string_view target)
    {
        // Redirects count as well: /moved.png leads to a second request, for /scene.png.
        ++requests;
        if (target.starts_with("/stalled"))
            test_has_ended.wait();
        if (target == "/moved.png")
            return {.status = 302, .headers = {{"Location", "/scene.png"}}};
        if (target == "/scene.png")
            return {.body = must(toolkit::read_asset("images/backgrounds/deep-nebula.png"))};
        if (target == "/blinking.webp") {
            clock_stands_still.wait();
            return {.body = blinking};
        }
        if (target == "/huge.png")
            return {.body = Bytes(9 << 20)};
        // The body is a valid animation, so only the status can make the download fail.
        return {.status = 404, .body = blinking};
    }

    std::string link(std::string_view file) const { return fmt::format("http://127.0.0.1:{}/{}", server.port(), file); }

    std::atomic<int> requests = 0;
    std::latch test_has_ended{1};
    std::latch clock_stands_still{1}; ///< The server sends the animation only after `hear` has advanced the clock.
    // Declared last, as its handler uses the counter and the latches: they exist before the first
    // request and outlast the server.
    net::Server server = must(http::serve(0, {}, [this](http::Incoming const& asked) { return answer(asked.target); }));
};

TEST(PictureDownload, RefusesLocalAddressesLargeFilesAndErrors)
{
    PictureServer site;
    EXPECT_THAT(error_text(download_picture(http::NetworkClient(), site.link("scene.png"), {9, 9}, {})),
                HasSubstr("not a public address"));
    // The address was refused before any request reached the server.
    EXPECT_EQ(site.requests, 0);

    LoopbackWeb const web;
    EXPECT_THAT(error_text(download_picture(web, site.link("huge.png"), {9, 9}, {})), HasSubstr("larger than"));
    EXPECT_THAT(error_text(download_picture(web, site.link("gone.png"), {9, 9}, {})), HasSubstr("status 404"));
    EXPECT_THAT(error_text(download_picture(web, "file:///etc/motd.png", {9, 9}, {})),
                HasSubstr("only http and https"));
}

// Bases are destroyed in reverse order, so the scripted client goes before the server it downloads
// from.
struct PicturesInWhispers : testing::Test, PictureServer, ScriptedClient {
    PicturesInWhispers()
    {
        web = loopback;
        restart();
        connect();
        enter();
        say("/w Kit");
        window().advance(500ms);
    }

    void hear(std::string text) { chat(sc2::chat::Whisper{.peer = "Kit", .body = std::move(text)}); }
    bool await(std::function<bool()> const& holds) { return desktop().wait_until(holds); }
    std::string conversation() { return window().read("conversation-scroll"); }

    std::shared_ptr<LoopbackWeb> const loopback = std::make_shared<LoopbackWeb>();
};

TEST_F(PicturesInWhispers, AreDownloadedOnceAndReplaceTheirLinks)
{
    hear(link("moved.png") + " my view " + link("gone.png"));
    // The three requests are /moved.png, its target /scene.png, and /gone.png. The failed one
    // keeps its link as text.
    ASSERT_TRUE(await([this] { return !window().shows("moved.png") && requests == 3; }));
    EXPECT_THAT(conversation(), testing::EndsWith("my view | " + link("gone.png")));

    hear(link("moved.png"));
    window().advance(2s);
    EXPECT_FALSE(window().shows("moved.png"));
    // 258 * 1200 / 1920 is 161.25, which gives the 161.
    EXPECT_EQ(window().bounds({"conversation-line", 1}).h, 3 + 161)
        << "a picture of 1920 by 1200 pixels, scaled to a width of 258";
    EXPECT_EQ(requests, 3);
}

TEST_F(PicturesInWhispers, AnAnimationPlaysByItselfAndRepeats)
{
    hear(link("blinking.webp"));
    clock_stands_still.count_down();
    ASSERT_TRUE(await([this] { return !window().shows("blinking.webp"); }));
    auto const line = window().bounds({"conversation-line", 0});
    // The steps add up. Counted from the first showing, the checks fall at 25 ms (red), 75 ms
    // (blue) and 275 ms, which is 25 ms into the second round of 250 ms and red again.
    auto const is_red_after = [&](Duration time) {
        advance(time);
        return window().pixel({line.x, line.bottom() - 1}).rgba >> 24 > 0x80;
    };
    EXPECT_TRUE(is_red_after(25ms));
    EXPECT_FALSE(is_red_after(50ms));
    EXPECT_TRUE(is_red_after(200ms));
}

TEST_F(PicturesInWhispers, ThreeDownloadsRunAtOnceAndAreCancelledWithTheConversation)
{
    for (int number = 0; number < 4; ++number)
        hear(link(fmt::format("stalled-{}.png", number)));
    ASSERT_TRUE(await([this] { return requests == 3; }));
    // send() raises `under_way` before the request goes out, so three requests seen by the server
    // mean three still waiting here.
    EXPECT_EQ(loopback->under_way, 3);

    window().key("escape");
    window().advance(300ms);
    // The server still holds its answers and the timeout is an hour, so only cancelling can end
    // these requests.
    EXPECT_TRUE(desktop().wait_until([this] { return loopback->under_way == 0; }));
    // The fourth link never got a slot, and the slots freed by closing the conversation must not
    // start it.
    EXPECT_EQ(requests, 3);
}

} // namespace
} // namespace app
