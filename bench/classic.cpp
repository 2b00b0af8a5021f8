// Network threads of the classic games: lost lines, memory, wake-ups and send delay in a full channel.
#include "bench/measure.h"
#include "core/session/testing/test_client.h"
#include "realm/realm.h"
#include "system/process.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <fstream>
#include <iterator>

namespace {

using session::ClientEvent;
using session::TestClient;

/// With the user, the channel has as many members as a roster can hold.
constexpr std::uint32_t member_count = 4095;
constexpr int lines_a_second = 500;
constexpr double soak_seconds = 20;
constexpr int line_count = soak_seconds * lines_a_second;
constexpr int lines_to_settle = 3 * lines_a_second;
constexpr int timed_lines = 200;
/// How long the idle client is watched. Meanwhile, the session wakes for at most two heartbeats and sends no ping.
constexpr auto rest = 16s;
constexpr auto patience = 120s;

constexpr std::string_view first_words = "Begin!";
constexpr std::string_view last_words = "That is all.";
/// The text before the time of sending in a timed line. Both processes read the same steady clock.
constexpr std::string_view stamp = "sent at ";

/// Called with each request that reaches the realm. Returns false, so that the realm handles the request.
using Overhear = std::function<bool(realm::ClassicLink&, classic::ClassicFrame const&)>;

/// Controls the members of a full channel in the realm's process.
struct Crowd {
    std::function<void(std::size_t member, std::string const& text)> say;
    std::function<void(std::size_t member, realm::Mood)> set_mood;
};

struct Game {
    ProductKind product;
    /// Fills the channel that the game joins first.
    Crowd (*gather)(realm::Realm&, Overhear);
    /// The text of a chat line; empty for other events.
    std::optional<std::string> (*line_in)(ClientEvent const&);
};

Crowd gather_in_remastered(realm::Realm& realm, Overhear overhear)
{
    auto& world = realm.scr_world();
    world.intercept(std::move(overhear));
    auto const stage = world.stage();
    for (std::uint32_t number = 1; number <= member_count; ++number) {
        auto const name = fmt::format("Member{}", number);
        auto& member = stage->add(
            {.name = name, .account_id = number, .battle_tag = name + "#1000", .avatar_id = "avatar_zerg_queen.jpg"});
        stage->enter(member, stage->public_channel());
    }
    auto& members = stage->players();
    return {[&](std::size_t member, std::string const& text) { world.stage()->say(members[member], text); },
            [&](std::size_t member, realm::Mood mood) { world.stage()->set_mood(members[member], mood); }};
}

std::optional<std::string> line_in_remastered(ClientEvent const& event)
{
    auto const* const chat = event.get_if<ClientEvent::ScrChat>();
    return chat ? chat->message.text : std::nullopt;
}

Crowd gather_in_warcraft3(realm::Realm& realm, Overhear overhear)
{
    auto& world = realm.wc3_world();
    world.intercept(std::move(overhear));
    auto& channel = world.stage()->channels().front();
    auto const members = world.stage()->populate(channel, member_count);
    return {[&, members](std::size_t member, auto const& text) { world.stage()->say(*members[member], channel, text); },
            [&, members](std::size_t member, realm::Mood mood) { world.stage()->set_mood(*members[member], mood); }};
}

std::optional<std::string> line_in_warcraft3(ClientEvent const& event)
{
    constexpr std::string_view after_speaker = ": ";
    auto const* const chat = event.get_if<ClientEvent::Wc3Chat>();
    auto const* const line = chat ? std::get_if<wc3::Wc3Activity::ChannelNotice>(&chat->activity.what) : nullptr;
    if (!line)
        return std::nullopt;
    return line->text.substr(line->text.find(after_speaker) + after_speaker.size());
}

constexpr Game games[] = {
    {ProductKind::Remastered, gather_in_remastered, line_in_remastered},
    {ProductKind::Warcraft3, gather_in_warcraft3, line_in_warcraft3},
};

std::string line_number(int number)
{
    return fmt::format("Line {} of a soak in which every line is about this long", number);
}

void tell_the_other_process(std::string_view line)
{
    fmt::print("{}\n", line);
    std::fflush(stdout);
}

/// Runs the realm in a process of its own, so that the measured time and memory are the client's alone.
int play_the_realm(Game const& game, Path const& folder)
{
    auto const realm = must(realm::Realm::start(folder, realm::Residents::None));
    auto cues = Channel<bool>::unbounded();
    auto const crowd = game.gather(*realm, [cue = cues.sender](auto&, classic::ClassicFrame const& request) {
        auto const arrival = real_clock().now().time_since_epoch();
        auto const body = as_text(request.body);
        if (body.ends_with(first_words))
            (void)cue.send(true);
        if (auto const at = body.find(stamp); at != body.npos) {
            Duration const sent(strings::parse_integer<Duration::rep>(body.substr(at + stamp.size())).value());
            tell_the_other_process(std::to_string((arrival - sent) / 1us));
        }
        return false;
    });
    tell_the_other_process(realm->profile_file().string());
    if (!cues.receiver.receive_within(patience))
        return 1;

    auto const start = real_clock().now();
    for (int number = 0; number < line_count; ++number) {
        std::this_thread::sleep_until(start + number * Duration(1s) / lines_a_second);
        auto const member = number % member_count;
        crowd.say(member, line_number(number));
        crowd.set_mood(member, number / member_count % 2 == 0 ? realm::Mood::Away : realm::Mood::Available);
    }
    crowd.say(0, std::string(last_words));
    std::this_thread::sleep_for(patience);
    return 0;
}

void measure_soak(Game const& game, TestClient& client, bench::Verdict& verdict)
{
    client.say(std::string(first_words));
    auto const seconds_before = bench::process_seconds();
    int in_order = 0;
    int out_of_order = 0;
    int rosters = 0;
    double settled = 0;
    for (std::optional<std::string> line; line != last_words;) {
        auto const event = client.next_event();
        rosters += event.get_if<ClientEvent::ScrChannel>() || event.get_if<ClientEvent::Wc3ChannelMembers>();
        line = game.line_in(event);
        if (!line || line == first_words || line == last_words)
            continue;
        ++(line == line_number(in_order + out_of_order) ? in_order : out_of_order);
        if (in_order + out_of_order == lines_to_settle)
            settled = bench::mebibytes("VmRSS:");
    }
    auto const at_the_end = bench::mebibytes("VmRSS:");
    fmt::print("processor time a line, rosters and avatars included: {:.1f} µs\n",
               (bench::process_seconds() - seconds_before) * 1e6 / line_count);
    fmt::print("memory: {:.1f} MiB after 3 s, {:.1f} at the end\n", settled, at_the_end);

    auto const code = std::string(program_code(game.product));
    verdict.at_most(code + " lines lost or out of place", line_count - in_order + out_of_order, 0);
    verdict.at_most(code + " rosters a second", rosters / soak_seconds, 11);
    // Two or three copies of the roster may be in transit at each measurement.
    verdict.at_most(code + " MiB grown after 3 s", at_the_end - settled, 2);
}

/// Returns how often the threads of this process have gone to sleep, not counting the calling thread.
long times_asleep()
{
    long count = 0;
    for (auto const& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        if (thread.path().filename() == read_symlink(Path("/proc/thread-self")).filename())
            continue;
        std::ifstream status(thread.path() / "status");
        for (std::string word; status >> word && word != "voluntary_ctxt_switches:";) {
        }
        count += *std::istream_iterator<long>(status);
    }
    return count;
}

long wakes_at_rest()
{
    std::this_thread::sleep_for(1s);
    auto const before = times_asleep();
    std::this_thread::sleep_for(rest);
    return times_asleep() - before;
}

/// Returns for each line the time from the client's command until the realm has read the line.
bench::Samples milliseconds_to_send(TestClient& client, Process& realm)
{
    bench::Samples samples;
    for (int count = 0; count < timed_lines; ++count) {
        std::this_thread::sleep_for(5ms);
        client.say(fmt::format("{}{}", stamp, real_clock().now().time_since_epoch().count()));
        samples.values.push_back(std::stod(must(realm.read_line(patience))) / 1000);
    }
    return samples;
}

void measure(Game const& game, bench::Verdict& verdict)
{
    auto const code = std::string(program_code(game.product));
    TemporaryFolder const folder;
    auto realm = must(Process::start(
        {.program = folders::executable(), .arguments = {code, folder / "realm"}, .output = Command::Output::Piped}));
    TestClient client(
        {.home = folder / "home", .profile_file = must(realm.read_line(patience)), .product = game.product});
    fmt::print("{}: {}\n", display_name(game.product), client.connect());

    measure_soak(game, client, verdict);
    verdict.at_most(code + " wakes in 16 s of rest", static_cast<double>(wakes_at_rest()), 2);
    auto const sending = milliseconds_to_send(client, realm);
    sending.print("from the command to the realm", "ms");
    verdict.at_most(code + " ms to send", sending.median(), 5);
}

} // namespace

int main(int argc, char** argv)
{
    bench::Verdict verdict;
    for (auto const& game : games) {
        if (argc == 3 && argv[1] == program_code(game.product))
            return play_the_realm(game, argv[2]);
        if (argc == 1)
            measure(game, verdict);
    }
    return verdict.conclude();
}
