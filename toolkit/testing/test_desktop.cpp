/*
 * Runs the toolkit without a display or a main loop: the clock moves only when a test advances it,
 * and tasks run and windows draw within the test's own calls. The constructor installs a backend
 * as the application's desktop and the destructor removes it. In between, `settle` runs due tasks
 * and draws what has asked for it, `advance` alternates this with jumps of the clock, and
 * `wait_until` repeats `advance` with real pauses for work on other threads.
 */
#include "toolkit/testing/test_desktop.h"

#include "toolkit/internal/desktop/application_state.h"
#include "toolkit/internal/scene/scene.h"

#include <thread>

namespace toolkit {
namespace {

constexpr Duration frame_interval = 16ms;
/// Limits the frames drawn by a long `advance` during an endless animation.
constexpr int most_frames_per_advance = 200;
constexpr Duration real_pause = 2ms;

class UnseenHost final : public WindowHost {
public:
    // All hosts refer to one pointer in the backend, so activating a window takes the activity
    // from the one before. A new window is active at once.
    explicit UnseenHost(UnseenHost const*& active) : active_(active) { activate(); }

    // Needs no action, since `settle` asks each scene whether it wants a frame.
    void schedule_frame() override {}
    void activate() override { active_ = this; }
    bool active() const override { return active_ == this; }
    void minimize() override {}
    void toggle_maximized() override { maximized_ = !maximized_; }
    bool maximized() const override { return maximized_; }
    void reset_input_method() override {}

private:
    UnseenHost const*& active_;
    bool maximized_ = false;
};

bool any_window_wants_frame()
{
    return std::ranges::any_of(application_state().windows, &Scene::wants_frame);
}

} // namespace

class TestDesktop::Backend final : public Desktop {
public:
    explicit Backend(TestDesktop& owner) : owner_(owner) {}

    Instant now() const override { return time; }
    std::unique_ptr<WindowHost> host(Scene&) override { return std::make_unique<UnseenHost>(active_); }
    void quit() override { owner_.has_quit = true; }
    bool start_in_background(std::function<void()>) override { return false; }

    void read_clipboard(std::function<void(std::string)> receive) override
    {
        // The text is captured now, so the receiver gets it unchanged even if the clipboard is
        // written before the posted function runs.
        post([receive = std::move(receive), text = owner_.clipboard] { receive(text); });
    }

    void write_clipboard(std::string const& text) override { owner_.clipboard = text; }

    Result<void> open_address(std::string const& address) override
    {
        owner_.opened_addresses.push_back(address);
        return {};
    }

    void accept_activation(std::string const&) override {}

    Instant time = real_clock().now();

private:
    TestDesktop& owner_;
    UnseenHost const* active_ = nullptr;
};

TestDesktop* TestDesktop::current_ = nullptr;

TestDesktop::TestDesktop() : backend_(std::make_unique<Backend>(*this))
{
    if (application_state().desktop)
        panic("there is a desktop already: make the TestDesktop before the first TestWindow");
    application_state().desktop = backend_.get();
    current_ = this;
}

TestDesktop::~TestDesktop()
{
    // Runs while the backend still exists, since members are destroyed after this body.
    application_state().leave_desktop();
    current_ = nullptr;
}

void TestDesktop::run_tasks()
{
    TaskQueue& tasks = application_state().tasks;
    // An empty queue counts as due at the end of time, which ends the loop. The due time is asked
    // anew each round because a task may add another.
    while (tasks.next_due().value_or(Instant::max()) <= backend_->time)
        tasks.run(backend_->time);
}

void TestDesktop::settle()
{
    run_tasks();
    // Loops over a copy, so that a draw may open or close windows. The copied pointers keep each
    // scene alive until the end.
    for (auto const& window : std::vector(application_state().windows))
        if (window->wants_frame())
            window->draw();
}

void TestDesktop::advance(Duration span)
{
    Instant& time = backend_->time;
    Instant const end = time + span;
    // A span of 1 s would give steps of 5 ms and so keeps 16 ms; 10 s gives 50 ms.
    Duration const frame_step = std::max(frame_interval, span / most_frames_per_advance);
    for (settle(); time < end; settle()) {
        Instant const next_frame = any_window_wants_frame() ? time + frame_step : end;
        Instant const next_task = application_state().tasks.next_due().value_or(end);
        // Jumps to whatever comes first. `std::max` keeps the clock from going back when a task is
        // overdue; the next `settle` runs it.
        time = std::max(time, std::min({next_frame, next_task, end}));
    }
}

bool TestDesktop::wait_until(std::function<bool()> const& done, Duration step, Duration limit)
{
    Instant const deadline = real_clock().now() + limit;
    // With a step of zero the clock stands still, but `advance` still settles once and so runs
    // newly posted functions.
    for (settle(); !done(); advance(step)) {
        if (real_clock().now() > deadline)
            return false;
        std::this_thread::sleep_for(real_pause);
    }
    return true;
}

std::vector<Window*> TestDesktop::windows() const
{
    std::vector<Window*> open;
    for (auto const& window : application_state().windows)
        open.push_back(window.get());
    return open;
}

Window* TestDesktop::window_titled(std::string_view title) const
{
    for (auto const& window : application_state().windows)
        if (window->options().title == title)
            return window.get();
    return nullptr;
}

} // namespace toolkit
