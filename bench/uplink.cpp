// Lost lines, processor time and memory of the Live link with a service that works, stalls or refuses.
#include "app/uplink/uplink.h"

#include "bench/measure.h"
#include "core/session/testing/test_client.h"
#include "realm/realm.h"
#include "system/descriptor.h"
#include "system/http/client.h"
#include "system/process.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

namespace {

constexpr std::size_t member_count = 200;
constexpr int lines_a_second = 500;
constexpr auto line = "A line of the soak, which is about as long as people's are";
constexpr auto patience = 600s;

enum class Link { Off, Healthy, Stalled };

/// Runs the realm in a process of its own, so that the measured time and memory are the client's alone. For each line
/// from the client, the realm sends a second's worth of lines. Requests below "/stalled" get no response from the Live
/// service.
int play_the_realm(Path const& folder)
{
    auto const realm = must(realm::Realm::start(folder, realm::Residents::None));
    realm->live().intercept([](http::Incoming const& request) {
        if (request.target.starts_with("/stalled"))
            std::this_thread::sleep_for(patience);
        return std::nullopt;
    });
    auto& world = realm->world();
    auto [cue, cues] = Channel<bool>::unbounded();
    world.intercept([cue = cue](realm::Visitor&, realm::ChatRequest const& request) {
        bool const is_cue = std::holds_alternative<realm::request::Say>(request) && cue.send(true);
        return is_cue ? realm::ChatWorld::Handling::Swallowed : realm::ChatWorld::Handling::AsUsual;
    });
    auto& general = world.stage()->channel({});
    auto const members = world.stage()->populate(general, member_count);
    fmt::print("{}\n", realm->profile_file().string());
    std::fflush(stdout);

    while (cues.receive_within(patience)) {
        auto due = real_clock().now();
        for (int number = 0; number < lines_a_second; ++number, due += Duration(1s) / lines_a_second) {
            std::this_thread::sleep_until(due);
            world.stage()->say(*members[number % member_count], general, line);
        }
    }
    return 0;
}

/// Counts the lines in the batches that the service has accepted.
struct CountingWeb final : http::Client {
    Result<http::Response, http::Failure> send(http::Request const& request) const override
    {
        auto response = http::NetworkClient().send(request);
        auto const batch = response && response->is_success() ? as_text(request.body) : "";
        for (auto at = batch.find(line); at != batch.npos; at = batch.find(line, at + 1))
            ++delivered;
        return response;
    }

    mutable std::atomic<int> delivered = 0;
};

/// A signed-in client with a realm of its own.
class Listener {
public:
    explicit Listener(Link link, std::shared_ptr<http::Client const> web = std::make_shared<http::NetworkClient>())
        : uplink_(setting(link, std::move(web)), std::make_shared<app::LiveLinkShared>(), link != Link::Off, {}),
          client_({.home = folder_ / "home", .profile_file = profile_file_, .recorders = uplink_.recorder_factory()})
    {
        client_.connect();
    }

    /// The processor time of a line in µs, from the socket to the client's thread, including the uplink's work.
    double listen(int seconds)
    {
        auto const before = bench::process_seconds();
        for (int second = 0; second < seconds; ++second) {
            client_.say("More!");
            for (int heard = 0; heard < lines_a_second; ++heard)
                client_.await<sc2::chat::Message>([](auto const& message) { return message.body == line; });
        }
        return (bench::process_seconds() - before) * 1e6 / (seconds * lines_a_second);
    }

private:
    app::UplinkSetting setting(Link link, std::shared_ptr<http::Client const> web) const
    {
        auto const endpoint = must(must(ServiceProfile::read(profile_file_)).text(service_field::live_endpoint));
        if (link == Link::Stalled)
            return {Environment({{"SC2_LIVE_TOKEN", std::string("any")}}), {}, endpoint + "/stalled", std::move(web)};
        return {Environment(Environment::Variables{}), folder_ / "home", endpoint, std::move(web)};
    }

    TemporaryFolder const folder_;
    Process realm_ = must(Process::start(
        {.program = folders::executable(), .arguments = {folder_ / "realm"}, .output = Command::Output::Piped}));
    Path const profile_file_ = must(realm_.read_line(patience));
    app::LiveLinkHandle uplink_;
    session::TestClient client_;
};

int lines_lost_with_a_healthy_service()
{
    constexpr int seconds = 10;
    auto const web = std::make_shared<CountingWeb>();
    auto const cost = Listener(Link::Healthy, web).listen(seconds);
    fmt::print("healthy service: {} lines delivered, at {:.1f} µs each\n", web->delivered.load(), cost);
    return seconds * lines_a_second - web->delivered;
}

/// Refuses every request while `is_away`, and counts the delivered lines afterwards.
struct ServiceAway final : http::Client {
    Result<http::Response, http::Failure> send(http::Request const& request) const override
    {
        if (is_away)
            return fail(http::Failure{{.text = "connection refused"}});
        auto const batch = as_text(request.body);
        for (auto at = batch.find(line); at != batch.npos; at = batch.find(line, at + 1))
            ++delivered;
        has_last_roster = has_last_roster || batch.find(last_to_come) != batch.npos;
        return http::Response{200};
    }

    static constexpr std::string_view last_to_come = "The last to come";
    std::atomic<bool> is_away = true;
    mutable std::atomic<int> delivered = 0;
    mutable std::atomic<bool> has_last_roster = false;
};

/// Measures the uplink's memory while the service refuses its requests, and the lines that arrive afterwards.
/// Meanwhile, a channel of 4,000 members gets a new member and a line ten times a second.
void measure_a_service_that_refuses(bench::Verdict& verdict)
{
    constexpr std::size_t members = 4000;
    constexpr int changes = 600;
    constexpr Duration pause = 100ms;

    auto const web = std::make_shared<ServiceAway>();
    app::LiveLinkHandle const uplink(
        {Environment({{"SC2_LIVE_TOKEN", std::string("any")}}), {}, "http://localhost", web},
        std::make_shared<app::LiveLinkShared>(), true, {});
    auto const recorder = uplink.recorder_factory()->recorder_for(ProductKind::Warcraft3, {});
    wc3::Wc3ChannelRoster hall{.name = "Hall"};
    for (std::size_t handle = 0; handle < members; ++handle)
        hall.members.push_back({fmt::format("Somebody{}#1234", handle), "p042", "Clan", handle});

    recorder->on_wc3_channel_members(hall);
    auto const at_first = bench::mebibytes("VmRSS:");
    double most = at_first;
    for (int change = 1; change <= changes; ++change) {
        std::this_thread::sleep_for(pause);
        hall.members.back().handle = members + change;
        if (change == changes)
            hall.members.back().name = web->last_to_come;
        recorder->on_wc3_channel_members(hall);
        recorder->on_wc3_activity({wc3::Wc3Activity::ChannelNotice{line}});
        most = std::max(most, bench::mebibytes("VmRSS:"));
    }
    web->is_away = false;
    Deadline const deadline(90s); // The longest pause between two attempts is a minute.
    while ((web->delivered < changes || !web->has_last_roster) && deadline.remaining() > 0s)
        std::this_thread::sleep_for(pause);

    fmt::print("a service that refuses for a minute: {:.1f} MiB at first, {:.1f} at most; {} of {} lines and {} last "
               "roster arrived\n",
               at_first, most, web->delivered.load(), changes, web->has_last_roster ? "the" : "not the");
    verdict.at_most("MB more while it refuses", 1.048576 * (most - at_first), 60)
        .at_most("lines lost", changes - web->delivered, 0)
        .at_least("last roster", web->has_last_roster, 1);
}

} // namespace

int main(int argc, char** argv)
{
    if (argc == 2)
        return play_the_realm(argv[1]);

    // Measured first: later, the reuse of freed memory would hide any growth.
    Listener stalled(Link::Stalled), off(Link::Off);
    stalled.listen(3);
    off.listen(3);
    auto const settled = bench::mebibytes("VmRSS:");
    auto const costs = bench::compare([&] { return stalled.listen(1); }, [&] { return off.listen(1); }, 21);
    auto const at_the_end = bench::mebibytes("VmRSS:");
    costs.ours.print("a line with a stalled service", "µs");
    costs.baseline.print("a line with the link off", "µs");
    fmt::print("memory: {:.1f} MiB at first, {:.1f} after 11,000 more lines for the stalled service\n", settled,
               at_the_end);

    // A full queue takes about 2 MiB. Without a limit, the 11,000 lines would take 5.
    bench::Verdict verdict;
    verdict.at_most("lines lost with a healthy service", lines_lost_with_a_healthy_service(), 0)
        .at_most("line with a stalled service / line with the link off", costs.ratio.median(), 1.2)
        .at_most("MiB grown", at_the_end - settled, 2.5);
    measure_a_service_that_refuses(verdict);
    return verdict.conclude();
}
