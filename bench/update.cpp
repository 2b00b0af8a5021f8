// Time and memory of a 200 MB update, against the shell's tools, and the time that the launcher adds to a start.
#include "bench/measure.h"
#include "system/http/server.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"
#include "system/testing/tools.h"
#include "updater/download.h"
#include "updater/staging.h"
#include "updater/testing/test_installation.h"
#include "updater/testing/test_release.h"

#include <fmt/core.h>

#include <algorithm>
#include <malloc.h>
#include <sys/resource.h>
#include <thread>

namespace {

using namespace updater;
namespace fs = std::filesystem;

constexpr std::size_t archive_size = 200'000'000;
constexpr std::size_t program_count = 10;
constexpr double mebibyte = 1 << 20;

double wall_time(std::function<void()> const& work)
{
    auto const start = real_clock().now();
    work();
    return (real_clock().now() - start) / 1.0s;
}

double children_seconds()
{
    // Counts only children that have ended and been waited for, so a tool's cost shows up once it
    // has been run to its end.
    rusage usage{};
    getrusage(RUSAGE_CHILDREN, &usage);
    return usage.ru_utime.tv_sec + usage.ru_stime.tv_sec + (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e6;
}

/// The largest growth of the heap during `work`, in bytes.
double heap_growth(std::function<void()> const& work)
{
    auto const in_use = [] {
        auto const heap = mallinfo2();
        // Large blocks are mapped separately from the heap's arenas, so both counts are needed to
        // see a big buffer.
        return static_cast<double>(heap.uordblks + heap.hblkhd);
    };
    auto const before = in_use();
    auto most = before;
    std::jthread watcher([&](std::stop_token done) {
        for (; !done.stop_requested(); std::this_thread::sleep_for(1ms))
            most = std::max(most, in_use());
    });
    work();
    // Asks the watcher to stop and joins it, so `most` is no longer being written when it is read
    // below. The watcher looks about once a millisecond and can miss a shorter peak. `most` starts
    // at `before`, so the result is never negative.
    watcher = {};
    return most - before;
}

/// Packs the worst case: every byte is compressed, and belongs to a program whose own signature is checked too.
Bytes pack_large(TestRelease const& release)
{
    SeededRandom random;
    for (std::size_t number = 0; number < program_count; ++number) {
        // Each of the 64 characters carries six bits of its eight. A program of 26,666,666 bytes
        // therefore packs to about 20 MB, and ten of them to the 200 MB wanted.
        std::string content(archive_size / program_count * 8 / 6, 0); // Six bits a byte are left after packing.
        for (auto& byte : content)
            byte = static_cast<char>('0' + random.below(64));
        release.add_signed_script(fmt::format("app/helper-{}", number), content);
    }
    return release.pack("-1");
}

/// Sends the archive without copying it, so that the server adds nothing to the heap.
net::Server serve(ByteView archive)
{
    // Port 0 lets the system choose a free one, which the caller asks for afterwards. The lambda
    // holds only a view, so the archive must outlive the server.
    return must(net::Server::start(0, [archive](net::TcpStream stream) {
        http::read_request(stream, 1min);
        stream.write(as_bytes(fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n", archive.size())), 1min);
        stream.write(archive, 10min);
    }));
}

void measure_update(bench::Verdict& verdict)
{
    TestRelease const release;
    auto const archive = pack_large(release);
    auto const server = serve(archive);
    auto const address = fmt::format("http://127.0.0.1:{}/update.zip", server.port());
    AppcastItem item{.display_version = "0.1.38", .version = "38", .artifact = release.describe(archive)};
    // Set after describe() has filled in the artifact, and after the server has started, because
    // the address contains its port.
    item.artifact.url = must(Url::parse(address));
    fmt::print("archive: {:.0f} MB\n", archive.size() / 1e6);

    // Filled by the two sides as they run, besides the wall time they return. They therefore also
    // hold the warm-up round: four values for the three rounds compared.
    bench::Samples heap, our_processor, their_processor;
    auto const ours = [&] {
        // A new cache for each round, so that no download is left over from the one before. It is
        // created and removed outside the measured time.
        TemporaryFolder const cache;
        UpdaterConfig const config{.public_key = release.public_key(), .cache_directory = cache.path()};
        // Nobody reads the events, so the channel is unbounded and sending never waits for a
        // reader.
        auto const events = Channel<UpdateEvent>::unbounded();
        auto const update = [&] {
            must(stage_update(config, item, must(download_update(config, item, events.sender, {})), events.sender, {}));
        };
        auto const timed = [&] { our_processor.values.push_back(bench::processor_time(update)); };
        // One run gives three figures: the wall time encloses the heap's growth, which encloses
        // the processor time. The heap's watcher is a thread of its own and adds nothing to the
        // processor time of this one.
        return wall_time([&] { heap.values.push_back(heap_growth(timed) / mebibyte); });
    };
    auto const tools = [&] {
        TemporaryFolder const folder;
        auto const before = children_seconds();
        auto const seconds = wall_time([&] {
            // The shell gets the folder as $0 and the address as $1, and -e stops it at the first
            // tool that fails. Like the update, the tools download, compute checksums and unpack.
            run_tool("sh",
                     {"-ec", R"(cd "$0"; curl -sSf --noproxy '*' -o a "$1"; sha256sum a; sha512sum a; unzip -q a)",
                      folder.path(), address});
        });
        their_processor.values.push_back(children_seconds() - before);
        return seconds;
    };

    auto const times = bench::compare(ours, tools, 3);
    times.ours.print("update", "s");
    times.baseline.print("tools", "s");
    our_processor.print("update, processor time", "s");
    their_processor.print("tools, processor time", "s");
    verdict.at_most("update time / tools' time", times.ratio.median(), 1.5)
        .at_most("MiB more heap", std::ranges::max(heap.values), 32);
}

/// The time until the program and all its child processes have ended.
double milliseconds_to_run(Path const& program)
{
    return 1000 * wall_time([&] { run_tool(program, {}); });
}

void measure_launcher(bench::Verdict& verdict)
{
    TestInstallation const installation;
    auto const client = installation.root() / "versions/0.1.37/ombrivantel-app";
    // The client becomes a program that ends at once, so what is left to measure is the start
    // itself.
    copy_file("/bin/true", client, fs::copy_options::overwrite_existing);

    auto const times = bench::compare([&] { return milliseconds_to_run(installation.launcher()); },
                                      [&] { return milliseconds_to_run(client); }, 201);
    times.ours.print("start by the launcher", "ms");
    times.baseline.print("direct start", "ms");
    // A difference, not a ratio, since the goal is an absolute delay: medians of 3.5 and 1 ms give
    // 2.5.
    verdict.at_most("ms added by the launcher", times.ours.median() - times.baseline.median(), 5);
}

} // namespace

int main()
{
    bench::Verdict verdict;
    measure_launcher(verdict);
    measure_update(verdict);
    return verdict.conclude();
}
