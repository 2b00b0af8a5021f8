// Does the protocol viewer stay light in a flood of records and with a large one open, and rest without traffic?

#include "app/protocol_viewer/testing/staged_traffic.h"
#include "app/protocol_viewer/viewer_window.h"
#include "bench/measure.h"
#include "toolkit/testing/test_window.h"

#include <malloc.h>
#include <thread>

namespace {

using namespace toolkit;

/// 500 records a second.
constexpr Duration step = 100ms;
constexpr std::size_t records_per_step = 50;
constexpr int warming_steps = 70, measured_steps = 210;

/// The figures are the UI thread's processor time in milliseconds, from the store to the finished render nodes; what
/// GTK would draw from those is not ours. Frames are paced in real time, since a tight loop flatters the caches.
class Viewer : public app::protocol_viewer::StagedTraffic {
public:
    double cost_of_a_step()
    {
        std::this_thread::sleep_for(step);
        return 1000 * bench::processor_time([this] { window_.desktop().advance(step); });
    }

    double cost_of_scrolling()
    {
        std::this_thread::sleep_for(step);
        auto const middle = window_.bounds("protocol-bit-viewport").center();
        window_.move(middle);
        direction_ = -direction_;
        return 1000 * bench::processor_time([&] { window_.wheel(middle, 51 * direction_); });
    }

    int frames = 0;

private:
    float direction_ = -1;
    TestWindow window_{
        [this, view = app::protocol_viewer_view(store)](Window& window) { return ++frames, view(window); }, 1360, 820};
};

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
    flood(warming_steps);
    double const memory_before = megabytes_in_use();
    auto const costs = flood(measured_steps);
    double const growth = megabytes_in_use() - memory_before;
    costs.print("50 records read, dissected and drawn", "ms");

    desktop.advance(2s); // The scrollbars fade.
    viewer.frames = 0;
    desktop.advance(60s);
    verdict.at_most("ms a frame", costs.median(), 4)
        .at_most("MB grown", growth, 0.5)
        .at_most("idle frames", viewer.frames, 0);
}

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
    verdict.at_most("large by small", costs.ratio.median(), 1.5);
}

} // namespace

int main()
{
    TestDesktop desktop;
    bench::Verdict verdict;
    measure_flood(desktop, verdict);
    measure_sizes(verdict);
    return verdict.conclude();
}
