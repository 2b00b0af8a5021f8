/*
 * Implements the toolkit's free functions on one process-wide state, which holds the windows,
 * tasks, key bindings, actions and menus and points to the running desktop. Calls that need the
 * platform go through `desktop()`, which panics if none is attached, while tasks and bindings can
 * be used without one. Closing a window and quitting are posted to the task queue, so the code
 * that asks for them can go on using its window until it returns to the loop.
 */
#include "toolkit/internal/desktop/application_state.h"

#include "system/strings.h"
#include "system/unicode.h"
#include "system/url.h"
#include "toolkit/internal/scene/scene.h"

namespace toolkit {
namespace {

Desktop& desktop()
{
    if (!application_state().desktop)
        panic("the toolkit is not running: this needs `run` or a `TestDesktop`");
    return *application_state().desktop;
}

Scene* active_window()
{
    auto const& windows = application_state().windows;
    auto const active = std::ranges::find_if(windows, &Scene::active);
    // If no window is active, the one opened first stands in; without windows the result is null.
    return active != windows.end() ? active->get() : windows.empty() ? nullptr : windows.front().get();
}

void close_now(std::shared_ptr<Scene> const& scene)
{
    // Erasing finds nothing the second time, so `closed` is called once even if closing was
    // requested twice. It runs after the removal and therefore no longer sees the window in the
    // list.
    if (std::erase(application_state().windows, scene) > 0 && scene->options().closed)
        scene->options().closed();
}

} // namespace

// Never destroyed: other threads may still post while the process ends.
ApplicationState& application_state()
{
    static auto* const state = new ApplicationState;
    return *state;
}

void ApplicationState::leave_desktop()
{
    // Views and handlers own objects whose destructors may still call the toolkit. So `windows` and `actions` are
    // emptied before those objects are destroyed.
    std::exchange(windows, {}).clear();
    std::exchange(actions, {}).clear();
    // The waker goes before the tasks, so that a thread that still posts can't call into a loop
    // that is being left.
    tasks.set_waker({});
    tasks.clear();
    bindings.clear();
    menus.clear();
    desktop = nullptr;
}

// Time and tasks.

Instant now()
{
    Desktop const* running = application_state().desktop;
    // The desktop's clock has precedence, so that timers follow the time by which the desktop runs
    // them.
    return running ? running->now() : real_clock().now();
}

Task after(Duration delay, std::function<void()> work)
{
    return application_state().tasks.schedule(now() + delay, {}, std::move(work));
}

Task every(Duration interval, std::function<void()> work)
{
    // The first run comes one interval from now, not at once.
    return application_state().tasks.schedule(now() + interval, interval, std::move(work));
}

void post(std::function<void()> work)
{
    application_state().tasks.post(std::move(work));
}

// Windows.

Window& open_window(WindowOptions options, View view)
{
    auto const scene = std::make_shared<Scene>(std::move(options), std::move(view));
    scene->attach(desktop().host(*scene));
    application_state().windows.push_back(scene);
    return *scene;
}

void close_soon(Scene const& scene)
{
    auto const& windows = application_state().windows;
    auto const open = std::ranges::find(windows, &scene, &std::shared_ptr<Scene>::get);
    if (open == windows.end())
        return;
    // Holds the scene weakly: if it is gone when this runs, only the check for remaining windows
    // is left to do.
    post([closing = std::weak_ptr(*open)] {
        if (auto const still_open = closing.lock())
            close_now(still_open);
        if (application_state().windows.empty())
            desktop().quit();
    });
}

void quit()
{
    post([] {
        // The copy is necessary. `close_now` erases the element from the vector and uses the scene
        // afterwards, so a reference to the last element wouldn't do.
        while (!application_state().windows.empty())
            close_now(std::shared_ptr(application_state().windows.back()));
        desktop().quit();
    });
}

void request_frame()
{
    for (auto const& window : application_state().windows)
        window->request_frame();
}

void reset_input_method()
{
    if (Scene* window = Scene::current_if_any() ? &Scene::current() : active_window())
        window->reset_input_method();
}

// The focus.

FocusHandle new_focus()
{
    static uint32_t last = 0;
    return {++last};
}

Subscription watch_focus(FocusHandle handle, std::function<void(bool)> changed)
{
    // The list refers to the watcher weakly and the subscription receives the owning pointer. An
    // entry whose watcher is gone stays until the next call removes it.
    auto watcher = std::make_shared<FocusWatcher>(FocusWatcher{handle, std::move(changed)});
    auto& watchers = application_state().focus_watchers;
    std::erase_if(watchers, [](auto const& each) { return each.expired(); });
    watchers.push_back(watcher);
    return Subscription(std::move(watcher));
}

void report_focus(FocusHandle handle, bool gained)
{
    // Walks a copy, as a callback may add a watcher and so reallocate the list. Each entry is
    // locked only at its turn, so a watcher destroyed by an earlier callback is skipped.
    for (auto const& each : std::vector(application_state().focus_watchers))
        if (auto const watcher = each.lock(); watcher && watcher->handle == handle)
            watcher->changed(gained);
}

// Actions.

void bind_key(std::string_view keys, std::string_view action, std::string_view context)
{
    application_state().bindings.push_back({std::string(keys), std::string(action), std::string(context)});
}

void on_action(std::string_view action, std::function<void()> handler)
{
    application_state().actions[std::string(action)] = std::move(handler);
}

// Goes from the specific to the general and stops at the first taker: the elements of `first`, its
// window handlers, the open windows in the order of opening, then the application's handler.
// Returns false if nobody took the action.
bool perform_in(Scene* first, std::string_view action)
{
    if (first && (first->offer_to_elements(action) || first->offer_to_window(action)))
        return true;
    for (auto const& window : std::vector(application_state().windows))
        if (window->offer_to_window(action))
            return true;

    auto const handler = application_state().actions.find(action);
    if (handler == application_state().actions.end())
        return false;
    // Calls a copy, because the handler may register the same action again and thereby replace the
    // function that is running.
    std::function(handler->second)();
    request_frame();
    return true;
}

bool perform(std::string_view action)
{
    return perform_in(active_window(), action);
}

void set_menus(std::vector<Menu> menus)
{
    application_state().menus = std::move(menus);
}

// The clipboard and the browser.

void read_clipboard(std::function<void(std::string)> receive)
{
    desktop().read_clipboard([receive = std::move(receive)](std::string text) {
        // `receive` isn't called for an empty text, so callers can't rely on getting an answer.
        if (text.empty())
            return;
        receive(std::move(text));
        request_frame();
    });
}

void write_clipboard(std::string_view text)
{
    // Other programs expect UTF-8 and treat a zero byte as the end.
    desktop().write_clipboard(strings::replace_all(unicode::repaired(text), std::string(1, '\0'), "\ufffd"));
}

Result<void> open_address(std::string_view address)
{
    Url const url = TRY(Url::parse(address));
    if (!url.is_web())
        return fail("only http and https addresses are opened");
    // Passes on the parsed address written out again, not the caller's text.
    return desktop().open_address(url.to_string());
}

void accept_activation(std::string const& token)
{
    if (!token.empty())
        desktop().accept_activation(token);
}

} // namespace toolkit
