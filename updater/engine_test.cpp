/*
 * Drives a whole update engine against a local test server and checks the events that come back,
 * along with the requests the server saw and the files in the cache. The fixture publishes one
 * valid release, and the tests then change the feed, the server's replies or the cached files.
 * Commands are handled on the worker's thread, so a test has to wait for an event or a request
 * before it relies on the engine's state.
 */
#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"
#include "updater/testing/test_engine.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

#include <cmath>

namespace updater {
namespace {

using enum UpdateCommand;
using Then = TestEngine::Then;
using namespace testing;

// Without a Content-Length, the body lasts until the connection closes, so a test can send any
// number of bytes after this head.
constexpr auto ok_head = "HTTP/1.1 200 OK\r\n\r\n";
constexpr auto wrong_state = "the updater is in the wrong state: no update has been selected";

class Engine : public Test {
protected:
    Engine() { engine.publish(release, archive); }

    std::set<std::string> cached(char const* folder) const
    {
        return names_below(engine.config().cache_directory / folder);
    }

    // Waits until the server has seen exactly `count` requests since the engine was made. After
    // that, the engine is known to be inside a network step.
    void await_requests(std::size_t count) const
    {
        eventually("a request", [&] { return engine.requests().size() == count; });
    }

    TestRelease release;
    Bytes archive = release.pack();
    TestEngine engine{release.public_key()};
};

TEST_F(Engine, CarriesAnUpdateFromTheFeedToTheAgent)
{
    write_script(engine.config().agent_path, "echo READY");
    // Nothing has been offered yet, so there is nothing to proceed with. The refusal must not keep
    // the following check from working.
    EXPECT_EQ(engine.outcome_of(Proceed), wrong_state);

    engine.send(Check);
    EXPECT_EQ(engine.next_event(), R"({"kind":"checking"})");
    EXPECT_EQ(engine.next_event(),
              fmt::format(R"({{"kind":"available","version":"0.1.38","title":"0.1.38","notes":"Faster.",)"
                          R"("notes_format":"plain-text","size":{}}})",
                          archive.size()));
    // An offer is already open, so a second check reports "focus" and doesn't fetch the feed
    // again.
    EXPECT_EQ(engine.outcome_of(Check), "focus");

    engine.send(Proceed);
    std::vector<std::string> events;
    // Collects events up to and including the first one without progress. The last element is
    // therefore the result of the step, be it "ready" or an error.
    while (events.emplace_back(engine.next_event()).find("progress") != std::string::npos) {
    }
    EXPECT_EQ(events.front(), R"({"kind":"downloading","progress":0.0})");
    // How many steps in between are reported depends on how the data arrives, so only the two ends
    // of each phase are required.
    EXPECT_THAT(events,
                IsSupersetOf({R"({"kind":"downloading","progress":1.0})", R"({"kind":"extracting","progress":0.0})",
                              R"({"kind":"extracting","progress":1.0})"}));
    EXPECT_EQ(events.back(), R"({"kind":"ready"})");
    EXPECT_THAT(cached("Downloads"), ElementsAre("0.1.38-38.zip"));
    EXPECT_THAT(cached("Staging"), Contains(MatchesRegex("38-[0-9a-f]{24}/app/ombrivantel-app")));
    EXPECT_EQ(engine.outcome_of(Check), "focus");

    // The second `Proceed` hands the staged update to the agent. From then on, further commands to
    // check or proceed change nothing and report "focus".
    EXPECT_EQ(engine.outcome_of(Proceed), "installing");
    EXPECT_EQ(engine.next_outcome(), "quit_requested");
    EXPECT_EQ(engine.outcome_of(Proceed), "focus");
    EXPECT_EQ(engine.outcome_of(Check), "focus");

    // After the hand-off, a dismissal keeps the staged files, since the update agent removes them.
    EXPECT_EQ(engine.outcome_of(Dismiss), "dismissed");
    EXPECT_THAT(cached("Staging"), Not(IsEmpty()));
    engine.send(Shutdown);
    EXPECT_EQ(engine.next_event(), "closed");

    // The first request is the one for the feed. An empty start line is put before its headers to
    // turn them into text.
    EXPECT_THAT(http::to_string({"", engine.requests().front().headers}),
                HasSubstr("Accept: application/rss+xml, application/xml, text/xml\r\n"
                          "Accept-Encoding: identity\r\nUser-Agent: OmbrivantelUpdater/0.1\r\n"));
}

TEST_F(Engine, ReportsThatNoUpdateIsAvailable)
{
    // Build 37 takes the place of build 38 in the feed and doesn't count as newer than the running
    // client.
    engine.announce(release.describe(archive), "37");
    engine.send(Check);
    engine.next_event();
    EXPECT_EQ(engine.next_event(),
              R"({"kind":"not_found","message":"Ombrivantel 0.1.37 is the newest available version."})");
}

TEST_F(Engine, ReusesTheArchiveAfterADismissalIfItIsStillValid)
{
    // Runs one full round and returns how often the archive has been requested so far, over all
    // rounds. A dismissal must remove the staged files and the selection but keep the download.
    auto const stage_and_dismiss = [this] {
        EXPECT_EQ(engine.outcome_of(Check), "available");
        EXPECT_EQ(engine.outcome_of(Proceed), "ready");
        EXPECT_EQ(engine.outcome_of(Dismiss), "dismissed");
        EXPECT_THAT(cached("Staging"), IsEmpty());
        EXPECT_EQ(engine.outcome_of(Proceed), wrong_state);
        return std::ranges::count(engine.requests(), TestEngine::archive, &http::Incoming::target);
    };
    EXPECT_EQ(stage_and_dismiss(), 1);
    // The count stays at 1, since the second round takes the archive from the cache.
    EXPECT_EQ(stage_and_dismiss(), 1);

    // One flipped bit keeps the size the same, so a look at the file's length can't tell that the
    // cached archive is damaged. The third round must fetch it again, which raises the count to 2.
    archive.back() ^= 1;
    write_file(engine.config().cache_directory / "Downloads/0.1.38-38.zip", as_text(archive));
    EXPECT_EQ(stage_and_dismiss(), 2);
}

TEST_F(Engine, RemovesItsStagedFilesAndThoseOfKilledClients)
{
    // No running client owns this folder, so the next staging is expected to clear it away.
    write_file(engine.config().cache_directory / "Staging/of a killed client/file", "");
    EXPECT_EQ(engine.outcome_of(Check), "available");
    EXPECT_EQ(engine.outcome_of(Proceed), "ready");
    EXPECT_THAT(cached("Staging"), AllOf(Contains(StartsWith("38-")), Not(Contains("of a killed client"))));
    engine.drop();
    EXPECT_THAT(cached("Staging"), IsEmpty());
}

TEST_F(Engine, TwoClientsCanStageAtOnce)
{
    // 16 MiB of data keep the first engine busy with extracting for long enough that the second
    // worker starts in the meantime.
    write_file(release / "app/data", std::string(16 << 20, ' '));
    engine.publish(release, release.pack("-1"));
    EXPECT_EQ(engine.outcome_of(Check), "available");
    engine.send(Proceed);
    // Returns to the test once extraction has begun, when the first engine's staging folder is in
    // use but not yet complete.
    while (engine.next_event().find("extracting") == std::string::npos) {
    }

    auto orders = Channel<Order>::unbounded();
    auto events = Channel<UpdateEvent>::unbounded();
    // All three orders are queued in advance, so the worker below runs on this thread and returns
    // when it reaches `Shutdown`. The empty tokens can't be cancelled.
    for (auto const command : {Check, Proceed, Shutdown})
        orders.sender.send({command, {}});
    run_update_worker(engine.config(), std::move(orders.receiver), events.sender);
    std::string last_of_second;
    // The worker has ended, so all its events are already in the channel and no waiting is needed.
    while (auto const event = events.receiver.receive_within(0s))
        last_of_second = event->to_json();

    EXPECT_EQ(last_of_second, R"({"kind":"ready"})");
    EXPECT_EQ(engine.next_outcome(), "ready");
    // Neither the start nor the end of the second worker may remove the folder that the first
    // engine has staged.
    EXPECT_THAT(cached("Staging"), Contains(MatchesRegex("38-[0-9a-f]{24}/app/ombrivantel-app")));
}

TEST_F(Engine, ReportsUnreadableFeeds)
{
    struct Case {
        std::string reply;
        Then then;
        std::string problem;
    };
    // An endless body behind status 503 shows that the status is judged without reading the body
    // to its end. The limit in the third case is `largest_feed`, 2 << 20 = 2097152 bytes. The last
    // case shows that a redirect can't lead from http to a local file.
    Case const cases[] = {
        {"", Then::Close, "Empty reply from server"},
        {"HTTP/1.1 503 Busy\r\n\r\n", Then::SendForEver, "the server answered with status 503"},
        {ok_head, Then::SendForEver, "read update feed: the response is larger than 2097152 bytes"},
        {ok_head + std::string("<a>\xff</a>"), Then::Close, "read update feed: stream did not contain valid UTF-8"},
        {"HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\n\r\n", Then::Close, R"(Protocol "file" not supported)"},
    };
    // One engine serves all cases, so each case also shows that a failed check leaves it able to
    // check again.
    for (auto const& c : cases) {
        engine.reply(TestEngine::feed, c.reply, c.then);
        EXPECT_THAT(engine.outcome_of(Check), StartsWith("network request failed: " + c.problem));
    }
}

TEST_F(Engine, DismissCancelsABlockedDownloadButNotTheNextCommand)
{
    engine.reply(TestEngine::archive, ok_head, Then::Stall);
    EXPECT_EQ(engine.outcome_of(Check), "available");
    engine.send(Proceed);
    // The feed is the first request and the archive the second. Without this wait, the dismissal
    // could arrive before the download has begun.
    await_requests(2);

    engine.send(Dismiss);
    engine.send(Check);
    // The first "dismissed" ends the cancelled download and the second answers `Dismiss` itself.
    // The check was sent later, has a new token and runs normally.
    for (auto const* const outcome : {"dismissed", "dismissed", "available"})
        EXPECT_EQ(engine.next_outcome(), outcome);
}

TEST_F(Engine, ShutdownCancelsARequestToASilentServer)
{
    engine.reply(TestEngine::feed, "", Then::Stall);
    engine.send(Check);
    // The check has to be waiting for the server before the engine is dropped, or there would be
    // no blocked request to cancel.
    await_requests(1);
    engine.drop();
    // The cancelled check reports this event. `Shutdown` adds none of its own, so the channel
    // closes right after it.
    EXPECT_EQ(engine.next_outcome(), "dismissed");
    EXPECT_EQ(engine.next_event(), "closed");
}

TEST_F(Engine, DownloadTimesOutWhenTheServerStalls)
{
    // A second engine with a short limit between bytes keeps the test brief. The limit appears in
    // the message as "3 s".
    TestEngine hasty(release.public_key(), {.next_byte = 3s});
    hasty.publish(release, archive);
    hasty.reply(TestEngine::archive, ok_head, Then::Stall);
    EXPECT_EQ(hasty.outcome_of(Check), "available");
    EXPECT_EQ(hasty.outcome_of(Proceed), "network request failed: read update artifact: nothing arrived for 3 s");
}

TEST(UpdateEvents, JsonHasNullForProgressThatIsNotANumber)
{
    // JSON can't express NaN, so the library writes null and the text stays valid JSON.
    EXPECT_EQ(UpdateEvent{UpdateEvent::Downloading{NAN}}.to_json(), R"({"kind":"downloading","progress":null})");
}

} // namespace
} // namespace updater
