// Time until the games list is shown, against an empty GTK window, and the cost of leaving the list open.

#include "bench/bare_window.h"
#include "bench/measure.h"
#include "bench/watched_process.h"
#include "system/folders.h"
#include "toolkit/testing/virtual_display.h"

#include <fmt/core.h>

#include <set>
#include <thread>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

constexpr int width = 1180;
constexpr int height = 780;
constexpr int rounds = 21;
constexpr auto between_looks = 2ms;
constexpr auto time_to_settle = 4s;
constexpr auto idle_time = 3s;

/// One row of pixels has this many colours only once the background picture has been decoded and drawn.
constexpr std::size_t colours_of_a_picture = 16;

/// Reads windows and pixels of an X display directly, which is faster than starting a tool each time.
class Onlooker {
public:
    explicit Onlooker(std::string const& name) : display_(XOpenDisplay(name.c_str()), XCloseDisplay)
    {
        // Ignores errors: a window may close between being listed and being queried.
        XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    }

    /// Returns the visible window that is at least as wide as the client, or 0.
    Window shown_window() const
    {
        Window root = 0, parent = 0, found = 0, *children = nullptr;
        unsigned count = 0;
        XQueryTree(display_.get(), DefaultRootWindow(display_.get()), &root, &parent, &children, &count);
        for (auto const child : std::span(children, count))
            if (XWindowAttributes facts; XGetWindowAttributes(display_.get(), child, &facts))
                found = facts.map_state == IsViewable && facts.width >= width ? child : found;
        XFree(children);
        return found;
    }

    /// The number of colours in one row of pixels, without black.
    std::size_t colours(Window window) const
    {
        std::set<unsigned long> seen;
        if (auto* const row = XGetImage(display_.get(), window, 0, height / 8, width, 1, AllPlanes, ZPixmap)) {
            for (int x = 0; x < width; ++x)
                seen.insert(XGetPixel(row, x, 0) & 0xffffff);
            XDestroyImage(row);
        }
        return seen.size() - seen.count(0);
    }

private:
    std::unique_ptr<Display, decltype(&XCloseDisplay)> display_;
};

struct Times {
    double window_ms = 0;
    double picture_ms = 0;
    double processor_ms = 0;
};

struct Start {
    Process process;
    Times times;
};

Start start(toolkit::VirtualDisplay const& display, Onlooker const& onlooker, Command const& command,
            std::size_t colours)
{
    toolkit::VirtualDisplay::wait_for("an empty desktop", [&] { return onlooker.shown_window() == 0; });
    auto const begun = real_clock().now();
    auto const ms_until = [&](auto const& holds) {
        for (; !holds(); std::this_thread::sleep_for(between_looks))
            if (real_clock().now() - begun > toolkit::VirtualDisplay::patience)
                throw std::runtime_error(command.program.string() + " showed nothing");
        return (real_clock().now() - begun) / 1.0ms;
    };

    Start started{display.start(command)};
    started.times.window_ms = ms_until([&] { return onlooker.shown_window() != 0; });
    started.times.picture_ms = ms_until([&] { return onlooker.colours(onlooker.shown_window()) >= colours; });
    started.times.processor_ms = bench::WatchedProcess(started.process).processor_ms();
    return started;
}

/// Prints the ratio of a figure and returns its median over all rounds.
double print_ratio(std::string_view name, std::span<Times const> ours, std::span<Times const> baseline,
                   double Times::*figure)
{
    bench::Comparison times;
    for (std::size_t round = 0; round < ours.size(); ++round) {
        times.ours.values.push_back(ours[round].*figure);
        times.baseline.values.push_back(baseline[round].*figure);
        times.ratio.values.push_back(ours[round].*figure / baseline[round].*figure);
    }
    times.ratio.print(fmt::format("{}, {:.0f} ms against an empty window's {:.0f} ms", name, times.ours.median(),
                                  times.baseline.median()));
    return times.ratio.median();
}

} // namespace

int main(int argument_count, char**)
{
    if (argument_count > 1)
        bench::show_bare_window("Empty");

    toolkit::VirtualDisplay const display;
    Onlooker const onlooker(display.environment().at("DISPLAY"));
    auto const client = [](std::string const& gdk_debug) {
        return Command{.program = folders::executable().replace_filename("ombrivantel-app"),
                       .environment = {{"GDK_DEBUG", gdk_debug}, {"OMBRIVANTEL_PREVIEW_PICKER", "1"}}};
    };
    // The client and the empty window get the same OpenGL setting, and both draw with Cairo.
    auto const ratios = [&](std::string const& name, std::string const& gdk_debug) {
        Command const empty{folders::executable(), {"empty"}, {{"GDK_DEBUG", gdk_debug}, {"GSK_RENDERER", "cairo"}}};
        std::vector<Times> ours, baseline;
        for (int round = 0; round < rounds; ++round) {
            ours.push_back(start(display, onlooker, client(gdk_debug), colours_of_a_picture).times);
            baseline.push_back(start(display, onlooker, empty, 1).times);
        }
        fmt::print("{}\n", name);
        return Times{print_ratio("  window", ours, baseline, &Times::window_ms),
                     print_ratio("  first complete picture", ours, baseline, &Times::picture_ms),
                     print_ratio("  processor time until then", ours, baseline, &Times::processor_ms)};
    };
    auto const here = ratios("As on this machine:", "");
    // Without a graphics device, the client doesn't load OpenGL unless GDK_DEBUG is set. This comparison shows the cost
    // of a start with OpenGL loaded.
    ratios("Both made to load OpenGL:", "nograbs");

    auto const left_open = start(display, onlooker, client(""), colours_of_a_picture);
    bench::WatchedProcess const idle(left_open.process);
    std::this_thread::sleep_for(time_to_settle);
    auto const wake_ups_before = idle.window_wake_ups();
    auto const processor_ms_before = idle.processor_ms();
    std::this_thread::sleep_for(idle_time);

    return bench::Verdict()
        .at_most("window", here.window_ms, 1.2)
        .at_most("first complete picture", here.picture_ms, 1.3)
        .at_most("wake-ups of the idle window's thread", idle.window_wake_ups() - wake_ups_before, 0)
        .at_most("idle ms a second", (idle.processor_ms() - processor_ms_before) / (idle_time / 1s), 1)
        .at_most("MB", idle.megabytes(), 100)
        .conclude();
}
