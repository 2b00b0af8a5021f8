// Processor time of a frame of a full chat screen, and wake-ups of an idle window.

#include "bench/measure.h"
#include "system/testing/results.h"
#include "toolkit/testing/sample_chat.h"
#include "toolkit/testing/test_window.h"
#include "toolkit/testing/virtual_display.h"

#include <thread>

#include <sys/resource.h>

namespace {

using namespace toolkit;

constexpr size_t many_lines = 2000, few_lines = 200, members = 800;
/// Many short rounds, so that both sides run under the same load.
constexpr int frames_per_round = 3, rounds = 61;

/// The pause between frames. A tight loop would keep the caches warm and show a fraction of the true cost.
constexpr Duration frame_pause = 16ms;

// The view lambda captures `this`, so a Screen must stay where it was built: the window of a moved
// or copied one would go on drawing the old chat. `chat` is declared before `window`, so it exists
// for as long as the window can ask for a view.
struct Screen {
    explicit Screen(size_t lines) : chat(lines, members) { window.click("editor"); }

    SampleChat chat;
    TestWindow window{[this](Window&) { return chat.view(); }};
};

/// The median processor time of a step that draws one frame, in milliseconds.
bench::Side paced(std::function<void()> step)
{
    return [step = std::move(step)] {
        bench::Samples frames;
        for (int frame = 0; frame < frames_per_round; ++frame) {
            std::this_thread::sleep_for(frame_pause);
            // Only the step is timed, not the pause. Of three frames that cost 2, 9 and 3 ms, the
            // round reports 3, so one slow frame doesn't count.
            frames.values.push_back(1000 * bench::processor_time(step));
        }
        return frames.median();
    };
}

double ratio_to(bench::Side const& baseline, std::string_view name, bench::Side const& side)
{
    // compare() takes the measured side first, so the ratio is `side` divided by `baseline`,
    // although this function takes them the other way round.
    auto const comparison = bench::compare(side, baseline, rounds);
    comparison.ours.print(name, "ms");
    return comparison.ratio.median();
}

void count_work(bench::Verdict& verdict)
{
    Screen screen(many_lines);
    FrameCounts const unchanged = screen.window.counts();
    screen.window.type("x");
    size_t const for_a_letter = screen.window.counts().texts_shaped;
    constexpr int turns = 50;
    double for_scrolling = 0;
    for (int turn = 0; turn < turns; ++turn) {
        screen.window.wheel("transcript", -40);
        // Each turn adds its share of the average: 100 texts shaped over the 50 turns end as 2.
        for_scrolling += static_cast<double>(screen.window.counts().texts_shaped) / turns;
    }
    verdict.at_most("nodes", unchanged.nodes, 600)
        .at_most("layouts per node", static_cast<double>(unchanged.layouts) / unchanged.nodes, 1.3)
        .at_most("texts shaped for an unchanged frame", unchanged.texts_shaped, 0)
        .at_most("texts shaped for a letter", for_a_letter, 1)
        .at_most("texts shaped for 40 px scrolled, on average", for_scrolling, 3);
}

void time_frames(bench::Verdict& verdict)
{
    TestDesktop const desktop;
    Screen many(many_lines), few(few_lines);
    auto const unchanged = paced([&] { many.window.frame(); });
    auto const typing = paced([&] {
        // A text shorter than 60 keeps its length and one of exactly 60 is emptied, so the
        // composer stays short however many steps run.
        many.chat.composer->committed.resize(many.chat.composer->committed.size() % 60);
        many.window.type("x");
    });
    // Every row in view is new, as after a change of channel.
    auto const cold = paced([&, round = 0]() mutable {
        ++round;
        // The number after the last '#' is replaced, not appended again, so the lines keep their
        // length but for its digits. It differs in each round: key 5 gives 2005 in round 1 and
        // 4005 in round 2. Texts shaped for an earlier frame therefore don't fit the 30 last
        // lines.
        for (auto line = many.chat.lines.end() - 30; line != many.chat.lines.end(); ++line)
            line->text =
                line->text.substr(0, line->text.rfind('#')) + "#" + std::to_string(round * many_lines + line->key);
        many.chat.transcript = new_scroll();
        // Moves the roster to a different member in each step: 30, 60 and so on up to 570, then 0.
        // That stays below the 800 members.
        many.chat.roster->to_item(round % 20 * 30, Reveal::Top);
        many.window.frame();
    });
    verdict
        .at_most("2,000 lines / 200 lines", ratio_to(paced([&] { few.window.frame(); }), "unchanged", unchanged), 1.2)
        .at_most("typing / unchanged frame", ratio_to(unchanged, "typing", typing), 2)
        .at_most("changed channel / unchanged frame", ratio_to(unchanged, "cold", cold), 10);
}

/// Wake-ups of all threads so far.
long wake_ups()
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // Voluntary context switches: a thread that wakes up and waits again adds one when it gives up
    // the processor. Being preempted by other load isn't counted here.
    return usage.ru_nvcsw;
}

void watch_idle_window(bench::Verdict& verdict)
{
    constexpr Duration start_up = 3s, idle = 3s;
    constexpr size_t idle_spans = 5;
    VirtualDisplay const display;
    // Must come before run(), so that the application finds the virtual display in its
    // environment. Existing values are overwritten.
    for (auto const& [name, value] : display.environment())
        setenv(name.c_str(), value.c_str(), true);

    SampleChat chat(many_lines, members);
    int frames = 0, frames_at_start = 0;
    bench::Samples idle_wake_ups;
    Task watch;
    must(run({"com.ombrivantel.bench", "Bench"}, [&] {
        open_window({.title = "Idle", .size = {1180, 780}}, [&](Window&) {
            ++frames;
            return chat.view();
        });
        watch = after(start_up, [&] {
            // Frames drawn up to here belong to the start, and any later one counts as an idle
            // frame.
            frames_at_start = frames;
            watch = every(idle, [&, so_far = wake_ups()]() mutable {
                // Stores the new total and takes the old one, so each value covers one span only:
                // totals of 100, 101 and 103 give 1 and 2.
                auto const before = std::exchange(so_far, wake_ups());
                idle_wake_ups.values.push_back(static_cast<double>(so_far - before));
                if (idle_wake_ups.values.size() == idle_spans)
                    quit();
            });
        });
    }));
    idle_wake_ups.print("three idle seconds", "wake-ups");
    // A window that never drew would meet both idle goals, so at least one frame is required
    // first.
    verdict.at_least("frames at the start", frames_at_start, 1)
        .at_most("idle frames", frames - frames_at_start, 0)
        .at_most("idle wake-ups, with the one that counts them", idle_wake_ups.median(), 1);
}

} // namespace

int main()
{
    bench::Verdict verdict;
    count_work(verdict);
    time_frames(verdict);
    watch_idle_window(verdict);
    return verdict.conclude();
}
