#pragma once

#include "toolkit/application.h"
#include "toolkit/internal/desktop/desktop.h"
#include "toolkit/internal/desktop/task_queue.h"
#include "toolkit/window.h"

namespace toolkit {

struct KeyBinding {
    std::string keys, action, context;
};

struct FocusWatcher {
    FocusHandle handle;
    std::function<void(bool)> changed;
};

/// What the windows of the process share.
struct ApplicationState {
    Desktop* desktop = nullptr;
    TaskQueue tasks;
    std::vector<std::shared_ptr<Scene>> windows; ///< in the order of their opening
    std::vector<KeyBinding> bindings;
    std::map<std::string, std::function<void()>, std::less<>> actions;
    std::vector<Menu> menus;
    std::vector<std::weak_ptr<FocusWatcher>> focus_watchers;

    /// The desktop goes, and with it all that was set up on it. No `closed` function is called.
    void leave_desktop();
};

ApplicationState& application_state();

/// `perform`, beginning with the focus of this window, if any.
bool perform_in(Scene*, std::string_view action);
void close_soon(Scene const&);
void report_focus(FocusHandle, bool gained);

} // namespace toolkit
