#pragma once

#include "system/testing/tools.h"
#include "toolkit/application.h"
#include "toolkit/window.h"

namespace toolkit {

/// Replaces the display and the main loop while it lives. It owns the clock, tasks, posted functions, clipboard and
/// opened addresses, and decodes pictures at once. A `TestWindow` creates a `TestDesktop` by itself; create one first
/// to run code that opens windows or starts tasks. The destructor drops all windows, tasks, key bindings, action
/// handlers and menus.
class TestDesktop {
public:
    TestDesktop();
    ~TestDesktop();

    /// Advances the clock, running each task when it is due and drawing requested frames on the way.
    void advance(Duration);
    /// Runs posted functions and due tasks, then draws each window that has requested a frame.
    void settle();
    /// Waits in real time until `done` returns true, running functions posted by other threads. The clock advances by
    /// `step` every few milliseconds, so that repeating tasks run. Returns false after `limit`.
    bool wait_until(std::function<bool()> const& done, Duration step = {}, Duration limit = hang_limit);

    /// In the order in which the windows were opened.
    std::vector<Window*> windows() const;
    Window* window_titled(std::string_view) const;

    std::string clipboard;
    std::vector<std::string> opened_addresses;
    /// Set by `quit` and when the last window closes.
    bool has_quit = false;

private:
    friend class TestWindow;
    class Backend;

    void run_tasks();

    static TestDesktop* current_;
    std::unique_ptr<Backend> backend_;
};

} // namespace toolkit
