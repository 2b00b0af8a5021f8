// Processor time of scrolling and typing in a chat with 2,000 lines, against one with 200.

#include "bench/measure.h"
#include "toolkit/testing/test_window.h"
#include "ui/foundation/text_input_actions.h"
#include "ui/testing/sample_chat.h"

namespace {

using namespace toolkit;

// Has to be even, so that scrolling takes as many steps back as forth.
constexpr int steps = 60;
constexpr int rounds = 21;
constexpr float wheel_step = 40;
constexpr double goal = 1.2;

/// Each measurement returns the milliseconds of one step, and restores the window's state.
class ChatWindow {
public:
    // Typed letters go to the focused input, so the focus is set before any measurement.
    explicit ChatWindow(size_t lines) : chat_(lines) { chat_.input->focus(window_.window()); }

    double scroll()
    {
        // Steps 0 to 29 turn the wheel by -40 and steps 30 to 59 by 40, which add up to zero, so
        // the next round starts from the same place.
        return time_steps(
            [this](int step) { window_.wheel("transcript", step < steps / 2 ? -wheel_step : wheel_step); });
    }

    double type()
    {
        double const cost = time_steps([this](int) { window_.type("e"); });
        // Clears outside the timed steps. Otherwise the text would grow by 60 letters a round and
        // later rounds would cost more.
        chat_.input->clear();
        return cost;
    }

private:
    static double time_steps(std::function<void(int)> const& take_step)
    {
        double const seconds = bench::processor_time([&] {
            for (int step = 0; step < steps; ++step)
                take_step(step);
        });
        return seconds * 1000 / steps;
    }

    // Declared before the window, whose lambda renders it through `this`. For the same reason a
    // ChatWindow must not be copied or moved.
    ui::SampleChat chat_;
    TestWindow window_{[this](Window&) { return chat_.render(); }};
};

double long_by_short(std::string const& name, double (ChatWindow::*work)())
{
    // Both windows stay open for all rounds, so compare() can alternate between them under the
    // same load.
    ChatWindow long_chat(2000), short_chat(200);
    auto const result =
        bench::compare([&] { return (long_chat.*work)(); }, [&] { return (short_chat.*work)(); }, rounds);
    result.ours.print(name + ", 2,000 lines", "ms");
    result.baseline.print(name + ", 200 lines", "ms");
    return result.ratio.median();
}

} // namespace

int main()
{
    TestDesktop desktop;
    ui::text_input::default_key_bindings();
    double const scrolling = long_by_short("scrolled step", &ChatWindow::scroll);
    double const typing = long_by_short("typed letter", &ChatWindow::type);
    return bench::Verdict().at_most("scrolling", scrolling, goal).at_most("typing", typing, goal).conclude();
}
