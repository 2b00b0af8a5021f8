#pragma once

#include "system/testing/tools.h"
#include "toolkit/application.h"
#include "toolkit/window.h"

namespace toolkit {

/// Stands in for the display and the main loop while it lives: it owns the clock, the tasks, what is posted, the
/// clipboard and the opened addresses, and decodes pictures at once. A `TestWindow` makes one by itself; make your
/// own first to run code that opens windows or starts tasks. When it goes, so do all windows, tasks, key bindings,
/// action handlers and menus.
class TestDesktop {
public:
    TestDesktop();
    ~TestDesktop();

    /// Moves the clock, running each task at its instant and drawing the frames that are asked for on the way.
    void advance(Duration);
    /// Runs what was posted and what is due, then draws each window that asks for it.
    void settle();
    /// Waits in real time for what other threads post, until `done` holds. The clock moves by `step` every few
    /// milliseconds, so that repeating tasks run. False if it does not hold within `limit`.
    bool wait_until(std::function<bool()> const& done, Duration step = {}, Duration limit = hang_limit);

    /// In the order of their opening.
    std::vector<Window*> windows() const;
    Window* window_titled(std::string_view) const;

    std::string clipboard;
    std::vector<std::string> opened_addresses;
    /// By `quit`, or because the last window was closed.
    bool has_quit = false;

private:
    friend class TestWindow;
    class Backend;

    void run_tasks();

    static TestDesktop* current_;
    std::unique_ptr<Backend> backend_;
};

} // namespace toolkit
