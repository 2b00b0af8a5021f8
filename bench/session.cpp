// Network thread of StarCraft II: lost lines and memory in a channel with 2,000 members and 500 lines a second.
#include "bench/measure.h"
#include "core/session/testing/test_client.h"
#include "realm/realm.h"
#include "system/process.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

namespace {

constexpr std::size_t member_count = 2000;
constexpr int lines_a_second = 500;
constexpr int line_count = 20 * lines_a_second;
// The first 1,500 of the 10,000 lines, which take three seconds to send. Memory is compared from
// there on.
constexpr int lines_to_settle = 3 * lines_a_second;
constexpr auto last_words = "That is all.";
constexpr auto patience = 120s;

// Both processes build the text from the number alone, so the client knows what to expect without
// being told.
std::string line_number(int number)
{
    return fmt::format("Line {} of a soak in which every line is about this long", number);
}

/// Runs the realm in a process of its own, so that the measured time and memory are the client's alone.
int play_the_realm(Path const& folder)
{
    auto const realm = must(realm::Realm::start(folder, realm::Residents::None));
    auto& world = realm->world();
    auto& general = world.stage()->channel({});
    auto const members = world.stage()->populate(general, member_count);

    auto cues = Channel<bool>::unbounded();
    // The first line that the client says releases the wait below. The realm still handles each
    // request as usual, and the unbounded channel never holds up the sender.
    world.intercept([cue = cues.sender](realm::Visitor&, realm::ChatRequest const& request) {
        if (std::holds_alternative<realm::request::Say>(request))
            (void)cue.send(true);
        return realm::ChatWorld::Handling::AsUsual;
    });
    fmt::print("{}\n", realm->profile_file().string());
    // Standard output is a pipe here and would be buffered, so without the flush the client would
    // wait in vain for the path.
    std::fflush(stdout);
    if (!cues.receiver.receive_within(patience))
        return 1;

    auto const start = real_clock().now();
    for (int number = 0; number < line_count; ++number) {
        std::this_thread::sleep_until(start + number * Duration(1s) / lines_a_second);
        world.stage()->say(*members[number % member_count], general, line_number(number));
    }
    world.stage()->say(*members.front(), general, last_words);
    // Keeps the realm alive while the client reads what is still under way.
    std::this_thread::sleep_for(patience);
    return 0;
}

} // namespace

int main(int argc, char** argv)
{
    if (argc == 2)
        return play_the_realm(argv[1]);

    TemporaryFolder const folder;
    // Starts this same program with one argument, which makes main() play the realm.
    auto realm = must(Process::start(
        {.program = folders::executable(), .arguments = {folder / "realm"}, .output = Command::Output::Piped}));
    session::TestClient client({.home = folder / "home", .profile_file = must(realm.read_line(patience))});
    fmt::print("sign-in: {}\n", client.connect());

    client.say("Begin!");
    client.await<sc2::chat::Message>();

    auto const seconds_before = bench::process_seconds();
    int in_order = 0;
    int out_of_order = 0;
    double settled = 0;
    for (std::string line; (line = client.await<sc2::chat::Message>().body) != last_words;) {
        ++(line == line_number(in_order + out_of_order) ? in_order : out_of_order);
        if (in_order + out_of_order == lines_to_settle)
            settled = bench::mebibytes("VmRSS:");
    }
    auto const seconds = bench::process_seconds() - seconds_before;
    auto const at_the_end = bench::mebibytes("VmRSS:");

    fmt::print("processor time a line, from the socket to the client's thread: {:.1f} µs\n",
               seconds * 1e6 / line_count);
    fmt::print("memory: {:.1f} MiB after 3 s, {:.1f} at the end, {:.1f} at most\n", settled, at_the_end,
               bench::mebibytes("VmHWM:"));
    // The first figure is zero only if all 10,000 lines came in place: with the last two swapped,
    // 10,000 - 9,998 + 2 gives 4. If fewer than 1,500 lines arrive, `settled` stays 0 and the
    // whole memory counts as growth.
    return bench::Verdict()
        .at_most("lines lost or out of place", line_count - in_order + out_of_order, 0)
        .at_most("MiB grown after 3 s", at_the_end - settled, 1)
        .conclude();
}
