// How soon is the games list up, and what does it cost to leave it open? Beside an empty GTK window.

#include "bench/measure.h"
#include "system/files.h"
#include "system/folders.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "toolkit/testing/virtual_display.h"

#include <fmt/core.h>
#include <gtk/gtk.h>

#include <set>
#include <thread>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

constexpr int width = 1180;
constexpr int height = 780;
constexpr int rounds = 7;
constexpr auto between_looks = 2ms;
constexpr auto time_to_settle = 4s;
constexpr auto idle_time = 3s;

/// A row through the backdrop has that many colours only once its picture is decoded and drawn.
constexpr std::size_t colours_of_a_picture = 16;

[[noreturn]] void be_the_empty_window()
{
    gtk_init();
    auto* const window = GTK_WINDOW(gtk_window_new());
    gtk_window_set_default_size(window, width, height);
    gtk_window_set_decorated(window, false);
    gtk_window_present(window);
    for (;;)
        g_main_context_iteration(nullptr, true);
}

/// Looks at a display from outside, faster than starting a tool for each look could.
class Onlooker {
public:
    explicit Onlooker(std::string const& name) : display_(XOpenDisplay(name.c_str()), XCloseDisplay)
    {
        // A window may go between being listed and being asked about.
        XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    }

    /// The large window that is shown, or 0.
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

    /// Those of one row, apart from black.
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

/// The number that follows `label` in a file of /proc.
double figure_in(Path const& file, std::string_view label)
{
    auto const text = must(files::read_text(file));
    return std::stod(text.substr(text.find(label) + label.size()));
}

Path entry_of(Process const& process)
{
    return Path("/proc") / std::to_string(process.id());
}

double processor_ms(Process const& process)
{
    double nanoseconds = 0;
    for (auto const& thread : std::filesystem::directory_iterator(entry_of(process) / "task"))
        nanoseconds += figure_in(thread.path() / "schedstat", "");
    return nanoseconds / 1e6;
}

struct Start {
    Process process;
    double window_ms = 0;
    double picture_ms = 0;
    double processor_ms = 0;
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
    started.window_ms = ms_until([&] { return onlooker.shown_window() != 0; });
    started.picture_ms = ms_until([&] { return onlooker.colours(onlooker.shown_window()) >= colours; });
    started.processor_ms = processor_ms(started.process);
    return started;
}

} // namespace

int main(int argument_count, char**)
{
    if (argument_count > 1)
        be_the_empty_window();

    toolkit::VirtualDisplay const display;
    Onlooker const onlooker(display.environment().at("DISPLAY"));
    // Both look for OpenGL, as they would on a user's desktop, and both then draw with Cairo.
    Command const client{.program = folders::executable().replace_filename("ombrivantel-app"),
                         .environment = {{"GDK_DEBUG", ""}, {"OMBRIVANTEL_PREVIEW_PICKER", "1"}}};
    Command const empty{folders::executable(), {"empty"}, {{"GDK_DEBUG", ""}, {"GSK_RENDERER", "cairo"}}};
    auto const start_client = [&] { return start(display, onlooker, client, colours_of_a_picture); };
    auto const start_empty = [&] { return start(display, onlooker, empty, 1); };

    auto const ratio_of = [&](std::string const& name, double Start::*figure) {
        auto const times =
            bench::compare([&] { return start_client().*figure; }, [&] { return start_empty().*figure; }, rounds);
        times.ours.print(name + ", the client", "ms");
        times.baseline.print(name + ", an empty window", "ms");
        times.ratio.print(name + ", ratio");
        return times.ratio.median();
    };
    auto const window = ratio_of("window", &Start::window_ms);
    auto const picture = ratio_of("first complete picture", &Start::picture_ms);
    ratio_of("processor time until then", &Start::processor_ms);

    auto const left_open = start_client();
    auto const entry = entry_of(left_open.process);
    auto const wake_ups = [&] { return figure_in(entry / "status", "\nvoluntary_ctxt_switches:"); };
    std::this_thread::sleep_for(time_to_settle);
    auto const wake_ups_before = wake_ups();
    auto const processor_ms_before = processor_ms(left_open.process);
    std::this_thread::sleep_for(idle_time);

    return bench::Verdict()
        .at_most("window", window, 1.2)
        .at_most("first complete picture", picture, 1.3)
        .at_most("wake-ups of the idle window's thread", wake_ups() - wake_ups_before, 0)
        .at_most("idle ms a second", (processor_ms(left_open.process) - processor_ms_before) / (idle_time / 1s), 1)
        .at_most("MB", figure_in(entry / "smaps_rollup", "\nPss:") / 1024, 100)
        .conclude();
}
