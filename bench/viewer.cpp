// Processor time and memory of the protocol viewer with many records, with large ones, and without traffic.

#include "app/protocol_viewer/testing/staged_traffic.h"
#include "app/protocol_viewer/viewer_window.h"
#include "bench/measure.h"
#include "core/games/sc2/native/records/testing/specimens.h"
#include "core/inspect/inspect.h"
#include "toolkit/testing/test_window.h"

#include <malloc.h>
#include <thread>

namespace {

using namespace toolkit;

/// 500 records a second.
constexpr Duration step = 100ms;
// At 50 records for each 100 ms step, the warm-up puts 3,500 records into the store and the
// measured part another 10,500.
constexpr std::size_t records_per_step = 50;
constexpr int warming_steps = 70, measured_steps = 210;

/// Measures the UI thread's processor time in milliseconds, from the store to the finished render nodes. GTK's drawing
/// of the nodes isn't included. Frames are drawn at their real pace, because a tight loop would keep the caches warm.
class Viewer : public app::protocol_viewer::StagedTraffic {
public:
    // Sleeps for a real step first and then advances the desktop's clock by the same step. Only
    // the advance is timed, and the seconds become milliseconds, so 0.004 s is reported as 4.
    double cost_of_a_step()
    {
        std::this_thread::sleep_for(step);
        return 1000 * bench::processor_time([this] { window_.desktop().advance(step); });
    }

    // Moves the pointer over the middle of the bit viewport before the timing starts, so that only
    // the wheel event is measured.
    double cost_of_scrolling()
    {
        std::this_thread::sleep_for(step);
        auto const middle = window_.bounds("protocol-bit-viewport").center();
        window_.move(middle);
        // The first call scrolls by 51 and the next by -51. Successive calls thus undo one another
        // and don't run towards an end of the content.
        direction_ = -direction_;
        return 1000 * bench::processor_time([&] { window_.wheel(middle, 51 * direction_); });
    }

    int frames = 0;

private:
    float direction_ = -1;
    // Declared last, because its callback increments `frames` and reads the base's store, which
    // must both exist before the window can draw. The callback holds `this`, so a viewer must stay
    // where it was constructed.
    TestWindow window_{
        [this, view = app::protocol_viewer_view(store)](Window& window) { return ++frames, view(window); }, 1360, 820};
};

// Adds the heap blocks in use to those that were mapped separately. Freed memory that the
// allocator keeps for reuse isn't counted, so a difference between two calls shows what is still
// held.
double megabytes_in_use()
{
    auto const heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6;
}

void measure_flood(TestDesktop& desktop, bench::Verdict& verdict)
{
    Viewer viewer;
    auto const flood = [&viewer](int steps) {
        bench::Samples costs;
        for (int count = 0; count < steps; ++count) {
            viewer.mixture(records_per_step);
            costs.values.push_back(viewer.cost_of_a_step());
        }
        return costs;
    };
    // These costs are dropped. The warm-up only brings the store and the caches to a steady state,
    // so that the first memory reading doesn't take their filling for growth.
    flood(warming_steps);
    double const memory_before = megabytes_in_use();
    auto const costs = flood(measured_steps);
    double const growth = megabytes_in_use() - memory_before;
    costs.print("50 records read, dissected and drawn", "ms");

    desktop.advance(2s); // Lets the scrollbars fade out.
    // Only frames of the next 60 s count. With no new records, not a single one may be drawn.
    viewer.frames = 0;
    desktop.advance(60s);
    verdict.at_most("ms a frame", costs.median(), 4)
        .at_most("MB grown", growth, 0.5)
        .at_most("idle frames", viewer.frames, 0);
}

// Compares the same scroll over two records, one of them 256 times as large as the other. A cost
// that grew with the record's size would far exceed the permitted ratio of 1.5.
void measure_sizes(bench::Verdict& verdict)
{
    Viewer large, small;
    large.bgs_response(64 * 1024);
    small.bgs_response(256);
    large.cost_of_a_step();
    auto const costs =
        bench::compare([&] { return large.cost_of_scrolling(); }, [&] { return small.cost_of_scrolling(); }, 31);
    costs.ours.print("scrolled frame, 64 KiB", "ms");
    costs.baseline.print("scrolled frame, 256 bytes", "ms");
    verdict.at_most("64 KiB record / 256-byte record", costs.ratio.median(), 1.5);
}

// Gives the unit for `measure_costly_records`: the median time in milliseconds to read and open
// each record of a store that was filled up to its capacity with the usual mixture.
double cost_of_an_ordinary_store()
{
    app::protocol_viewer::StagedTraffic ordinary;
    ordinary.mixture(inspect::CaptureStore::capacity);
    bench::Samples costs;
    for (int round = 0; round < 21; ++round)
        costs.values.push_back(1000 * bench::processor_time([&] {
                                   for (auto const& record : inspect::inspected_records_since({}, ordinary.store))
                                       bench::keep(inspect::opened(record));
                               }));
    costs.print("an ordinary full store, dissected", "ms");
    return costs.median();
}

// One kind of record for `slowest_turn`, which pushes it `records` times before the window opens
// and prints the results under `name`.
struct CostlyTraffic {
    char const* name;
    int records;
    inspect::CapturedTraffic record;
};

/// Opens a viewer on a store full of the given records and operates it. Returns the longest time that one step takes on
/// the UI thread, in milliseconds.
double slowest_turn(CostlyTraffic const& costly)
{
    inspect::CaptureStore store(real_clock());
    for (int count = 0; count < costly.records; ++count)
        store.push(costly.record);

    bench::Samples turns;
    auto const turn = [&turns](std::function<void()> const& work) {
        turns.values.push_back(1000 * bench::processor_time(work));
    };
    // Left empty at first, so that the window's construction happens inside a measured turn.
    std::optional<TestWindow> window;
    turn([&] { window.emplace(app::protocol_viewer_view(store), 1360, 820); });
    for (int count = 0; count < 5; ++count) {
        // Pushed outside the turn, because only the window's reaction to the new record is to be
        // measured.
        store.push(costly.record);
        turn([&] { window->advance(step); });
    }
    turn([&] { window->click({"protocol-record", 0}); });
    turn([&] { window->hover("protocol-field-viewport"); });
    for (auto const* const letter : {"7", "7", "x"})
        turn([&] { window->type(letter); });
    turn([&] { window->key("escape"); });
    turn([&] { window->key("end"); });
    turns.print(costly.name, "ms a turn");
    // The maximum of 13 turns, not their median, because a single long turn is enough to freeze
    // the window.
    return std::ranges::max(turns.values);
}

// The reader only serves to get the routing header. The capture still receives all written bytes,
// header included, and the exact length in bits.
inspect::NativeCapture native_record(std::size_t members)
{
    auto const bits = sc2::testing::long_membership(members);
    sc2::bsn::BitReader reader(bits.written());
    return {bits.written(), *sc2::native::read_routing_header(reader), bits.size()};
}

void measure_costly_records(bench::Verdict& verdict)
{
    // The text grows by two characters at a time to 1,048,574. With the closing bracket it is one
    // byte short of 1 MiB and holds 524,287 zeros.
    std::string zeros = "[0";
    while (zeros.size() < (1 << 20) - 2)
        zeros += ",0";
    double slowest = 0;
    // Measured one after another, because the records' own memory counts too.
    auto const measure = [&slowest](CostlyTraffic const& kind) { slowest = std::max(slowest, slowest_turn(kind)); };
    // If all 64 were kept in full, they would take 1 GiB, against a limit of 200 MB for the whole
    // process.
    measure({"RPC messages of 16 MiB", 64, inspect::BgsCapture{.bytes = Bytes(16 << 20, 8)}});
    measure({"RPC messages of 150 KB of tiny fields", 512, inspect::BgsCapture{.bytes = Bytes(150'000, 8)}});
    measure({"JSON bodies of 1 MiB of tiny values", 64, inspect::HttpCapture{.body = to_bytes(zeros + "]")}});
    measure({"native records of 3.6 MB", 8, native_record(14)});
    measure({"native records of 16 MB", 2, native_record(60)});
    // The time limit is relative, so that it holds on fast and slow machines alike. The memory
    // figure is the peak of the process since its start, so the earlier measurements count towards
    // it. The factor turns MiB into MB: 190 MiB are 199.2 MB.
    verdict.at_most("slowest step / dissecting an ordinary store", slowest / cost_of_an_ordinary_store(), 50)
        .at_most("MB at most", 1.048576 * bench::mebibytes("VmHWM:"), 200);
}

} // namespace

int main()
{
    // Outlives the windows, which are all local to the functions below.
    TestDesktop desktop;
    bench::Verdict verdict;
    measure_flood(desktop, verdict);
    measure_sizes(verdict);
    measure_costly_records(verdict);
    return verdict.conclude();
}
