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

/// State shared by all windows of the process.
struct ApplicationState {
    Desktop* desktop = nullptr;
    TaskQueue tasks;
    std::vector<std::shared_ptr<Scene>> windows; ///< in the order in which they were opened
    std::vector<KeyBinding> bindings;
    std::map<std::string, std::function<void()>, std::less<>> actions;
    std::vector<Menu> menus;
    std::vector<std::weak_ptr<FocusWatcher>> focus_watchers;

    /// Detaches the desktop and drops all windows, tasks, key bindings, actions and menus. Calls no `closed` function.
    void leave_desktop();
};

ApplicationState& application_state();

/// Like `perform`, but starts with the focus of the given window, if any.
bool perform_in(Scene*, std::string_view action);
void close_soon(Scene const&);
void report_focus(FocusHandle, bool gained);

} // namespace toolkit
