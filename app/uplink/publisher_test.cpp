#include "app/uplink/publisher.h"

#include "app/uplink/testing/watched_service.h"
#include "system/files.h"
#include "system/http/client.h"
#include "system/testing/results.h"
#include "system/testing/test_clock.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace app {
namespace {

using testing::HasSubstr;
using testing::Optional;
using testing::StartsWith;

/// Passes requests on to the service, unless `on_request` returns a response.
struct Connection : http::Client {
    Result<http::Response, http::Failure> send(http::Request const& request) const override
    {
        if (auto answer = on_request(request))
            return *std::move(answer);
        return http::NetworkClient().send(request);
    }

    std::function<std::optional<http::Response>(http::Request const&)> on_request = [](auto&) { return std::nullopt; };
};

struct Publishing : testing::Test, WatchedService {
    void start(Environment::Variables variables = {})
    {
        link = std::make_shared<LiveLinkShared>();
        auto of_test = setting(std::move(variables), clock);
        of_test.web = connection;
        publisher.emplace(std::move(of_test), feed, link);
        publisher->take(header);
    }

    void tell(LiveFeedEvent event) { publisher->take(SessionEvent{header.id, {++seq, 0, std::move(event)}}); }
    void say(std::string body) { tell(feed::Message{.channel = {"party"}, .body = std::move(body)}); }

    /// Advances the clock to the publisher's next deadline and does the due work. Returns the time that passed.
    Duration wake_at_deadline()
    {
        auto const slept = std::max<Duration>(publisher->next_deadline().value() - clock.now(), 0s);
        clock.advance(slept);
        publisher->do_due_work();
        return slept;
    }

    void run_until_idle()
    {
        for (int pass = 0; publisher->next_deadline(); ++pass) {
            ASSERT_LT(pass, 1000);
            wake_at_deadline();
        }
    }

    void start_registered()
    {
        start();
        run_until_idle();
    }

    std::string shown() const { return page(link->link_url().value()); }

    TestClock clock;
    std::shared_ptr<Connection> const connection = std::make_shared<Connection>();
    SessionHeader const header{"s1", "sc2", "1.0", 0};
    std::uint64_t seq = 0;
    std::shared_ptr<LiveFeedShared> const feed = std::make_shared<LiveFeedShared>(true, ClubNames{});
    std::shared_ptr<LiveLinkShared> link;
    std::optional<Publisher> publisher;
};

TEST_F(Publishing, RegistersOnceAndKeepsTheLinkAcrossRestarts)
{
    start_registered();
    say("<b>&");
    publisher->take(SessionEvent{"never announced", {1, 0, feed::Heartbeat{}}});
    EXPECT_EQ(wake_at_deadline(), 500ms);
    EXPECT_EQ(requests().size(), 2U);
    EXPECT_THAT(shown(), HasSubstr("&lt;b&gt;&amp;"));

    auto const url = link->link_url();
    restart();
    start();
    EXPECT_EQ(link->link_url(), url);
    say("again");
    run_until_idle();
    EXPECT_THAT(page(*url), HasSubstr("again"));
}

TEST_F(Publishing, SendsNothingWhileOffAndResumesWithANewHeader)
{
    feed->set_enabled(false);
    start();
    EXPECT_FALSE(publisher->next_deadline());
    say("too late");
    tell(feed::SessionEnded{});
    run_until_idle();
    EXPECT_EQ(requests().size(), 0U);

    feed->set_enabled(true);
    publisher->take(header);
    tell(feed::SessionEnded{});
    publisher->take(header);
    run_until_idle();
    say("heard");
    run_until_idle();
    EXPECT_THAT(shown(), testing::AllOf(HasSubstr("heard"), Not(HasSubstr("too late"))));
}

TEST_F(Publishing, SwitchingOffCancelsARequestThatIsConnecting)
{
    auto const switch_off = [this](auto&) {
        feed->set_enabled(false);
        return std::nullopt;
    };
    start();
    connection->on_request = switch_off;
    wake_at_deadline();
    EXPECT_EQ(requests().size(), 0U);
    EXPECT_FALSE(link->link_url() || link->status_text());

    connection->on_request = [](auto&) { return std::nullopt; };
    feed->set_enabled(true);
    run_until_idle();
    say("not for all");
    connection->on_request = switch_off;
    wake_at_deadline();
    EXPECT_EQ(requests().size(), 1U);
    EXPECT_EQ(link->status_text(), std::nullopt);
}

TEST_F(Publishing, SwitchingOffDiscardsEventsThatWaitForARetry)
{
    start_registered();
    answer_with(http::Response{503});
    say("too early");
    wake_at_deadline();
    wake_at_deadline();
    feed->set_enabled(false);
    publisher->do_due_work();
    EXPECT_LE(wake_at_deadline(), FeedQueue::batch_delay);
    EXPECT_FALSE(publisher->next_deadline());

    feed->set_enabled(true);
    answer_with({});
    say("in time");
    run_until_idle();
    EXPECT_THAT(shown(), testing::AllOf(HasSubstr("in time"), Not(HasSubstr("too early"))));
}

TEST_F(Publishing, BacksOffFromAFailingService)
{
    auto const expect_waits = [&](std::vector<std::pair<Duration, Duration>> const& ranges) {
        answer_with(http::Response{503});
        wake_at_deadline();
        for (auto const& [least, most] : ranges)
            EXPECT_THAT(wake_at_deadline(), testing::AllOf(testing::Ge(least), testing::Le(most)));
        EXPECT_EQ(link->status_text(), "HTTP 503");
        answer_with({});
        run_until_idle();
        EXPECT_EQ(link->status_text(), std::nullopt);
    };
    start();
    expect_waits({{5s, 5s}, {5s, 5s}, {5s, 5s}, {5s, 8s}, {8s, 16s}, {16s, 32s}, {30s, 60s}, {30s, 60s}});
    say("first");
    expect_waits({{500ms, 1s}, {1s, 2s}, {2s, 4s}, {4s, 8s}, {8s, 16s}, {16s, 32s}, {30s, 60s}, {30s, 60s}});
    say("second");
    expect_waits({{500ms, 1s}});
}

TEST_F(Publishing, DeliversQueuedEventsInOrderAfterAnOutageAndCountsLostOnes)
{
    start_registered();
    answer_with(http::Response{500});
    for (int number = 1; number <= 5000; ++number) {
        say(std::to_string(number));
        if (number % 1000 == 0)
            wake_at_deadline();
    }
    auto const failed = requests().size();
    answer_with({});
    run_until_idle();

    std::vector<std::string> arrived, expected{"dropped 904"};
    auto const all = requests();
    for (auto const& request : std::span(all).subspan(failed))
        for (auto const batch = nlohmann::json::parse(request.body); auto const& event : batch["events"])
            arrived.push_back(event["kind"] == "dropped" ? "dropped " + event["count"].dump()
                                                         : event.value("body", ""));
    for (int number = 905; number <= 5000; ++number)
        expected.push_back(std::to_string(number));
    EXPECT_EQ(arrived, expected);
}

TEST_F(Publishing, TheTimeoutGrowsWithTheBatch)
{
    start_registered();
    Duration per_kilobyte{};
    connection->on_request = [&](http::Request const& request) {
        per_kilobyte = request.timeout * 1000 / request.body.size();
        return std::nullopt;
    };
    tell(feed::Roster{.channel = {"party"}, .users = std::vector<LiveFeedMember>(100'000)});
    wake_at_deadline();
    EXPECT_GT(per_kilobyte, 100ms);
}

TEST_F(Publishing, RegistersANewFeedForARefusedTokenAndLosesNoEvents)
{
    must(files::replace(data_folder() / "live-feed.json",
                        as_bytes(R"({"token":"stale","feed_id":"f","url":"http://old"})")));
    start();
    say("kept");
    wake_at_deadline();
    EXPECT_EQ(link->link_url(), std::nullopt);
    EXPECT_EQ(link->status_text(), "The previous Live link expired. Generating a new link…");
    run_until_idle();
    EXPECT_THAT(shown(), HasSubstr("kept"));
    EXPECT_EQ(load_feed_identity(data_folder())->url, link->link_url());
}

TEST_F(Publishing, RegistrationsBackOffWhileEveryTokenIsRefused)
{
    std::vector<Instant> registrations;
    connection->on_request = [&](http::Request const& request) -> std::optional<http::Response> {
        if (request.url.ends_with("/v1/events"))
            return http::Response{401};
        registrations.push_back(clock.now());
        return std::nullopt;
    };
    start();
    say("refused");
    while (registrations.size() < 10)
        wake_at_deadline();

    std::pair<Duration, Duration> const waits[] = {{500ms, 1s}, {1s, 1s},   {1s, 2s},   {2s, 4s},  {4s, 8s},
                                                   {8s, 16s},   {16s, 32s}, {30s, 60s}, {30s, 60s}};
    for (std::size_t wait = 0; wait < std::size(waits); ++wait)
        EXPECT_THAT(registrations[wait + 1] - registrations[wait],
                    testing::AllOf(testing::Ge(waits[wait].first), testing::Le(waits[wait].second)))
            << wait;
}

TEST_F(Publishing, NeverReplacesATokenFromTheEnvironment)
{
    start({{"SC2_LIVE_TOKEN", "given"}});
    say("refused");
    wake_at_deadline();
    EXPECT_EQ(wake_at_deadline(), 1s);
    ASSERT_EQ(requests().size(), 2U);
    EXPECT_EQ(http::find_header(requests().back().headers, "Authorization"), "Bearer given");
}

TEST_F(Publishing, ARejectedBatchIsNotSentAgain)
{
    start_registered();
    for (auto const status : {301, 422}) {
        answer_with(http::Response{status});
        say("unwanted");
        wake_at_deadline();
        EXPECT_FALSE(publisher->next_deadline());
        EXPECT_THAT(link->status_text(), Optional(HasSubstr(std::to_string(status))));
    }
}

TEST_F(Publishing, ShowsEndpointAndFileErrorsAsStatus)
{
    start({{"OMBRIVANTEL_LIVE_ENDPOINT", "http://example.org"}});
    wake_at_deadline();
    EXPECT_EQ(link->status_text(), "plain http endpoints are only allowed toward loopback");

    must(files::replace(data_folder(), as_bytes("no folder")));
    start_registered();
    EXPECT_TRUE(link->link_url());
    EXPECT_THAT(link->status_text(),
                Optional(StartsWith("could not save the feed identity: transport error: create feed identity dir: ")));
}

TEST_F(Publishing, DeletesTheIdentityAtQuitIfDeletionFailedAtSignOut)
{
    start_registered();
    auto const elsewhere = realm_folder / "elsewhere";
    must(files::rename(data_folder(), elsewhere));
    must(files::replace(data_folder(), as_bytes("no folder")));
    publisher->forget_account();
    EXPECT_EQ(link->link_url(), std::nullopt);

    must(files::remove(data_folder()));
    must(files::rename(elsewhere, data_folder()));
    EXPECT_TRUE(load_feed_identity(data_folder()));
    publisher->flush();
    EXPECT_FALSE(load_feed_identity(data_folder()));
}

TEST_F(Publishing, FlushIgnoresTheBackOffAndStopsAtTheFirstFailure)
{
    start_registered();
    answer_with(http::Response{500});
    for (int number = 0; number < 200; ++number)
        say("lost");
    wake_at_deadline();
    publisher->flush();
    EXPECT_EQ(requests().size(), 3U);
}

} // namespace
} // namespace app
