#pragma once

#include "system/clock.h"
#include "system/result.h"
#include "toolkit/task.h"

#include <string>
#include <string_view>
#include <vector>

namespace toolkit {

struct Identity {
    std::string id; ///< such as "org.example.chat"
    std::string name;
};

/// Connects to the display, calls `start`, and runs until `quit` or until the last window has closed.
Result<void> run(Identity const&, std::function<void()> const& start);
/// Closes all windows and makes `run` return. Takes effect once the running listener or task has returned.
void quit();

/// The time used by frames and tasks. In tests it advances only on request.
Instant now();

/// `keys` is a key name after any of the prefixes "ctrl-", "alt-", "shift-" and "super-". With a context, the binding
/// applies only while the focus is within an element of that `key_context`. A later binding wins over an earlier one.
void bind_key(std::string_view keys, std::string_view action, std::string_view context = {});
/// Registers the handler of an action that no element and no window handles.
void on_action(std::string_view action, std::function<void()>);
/// Offers an action to the focused element and its ancestors, then to the windows, then to the application, as a menu
/// does. Doesn't move the focus. Returns whether the action was handled.
bool perform(std::string_view action);

struct MenuItem {
    std::string label, action; ///< both empty for a separator
};

struct Menu {
    std::string title;
    std::vector<MenuItem> items;
};

/// Sets the menus that every window shows on F10 and on a right click in its `Area::Drag`.
void set_menus(std::vector<Menu>);

/// Opens a small window with the text and an OK button, and returns at once.
void show_message(std::string_view title, std::string_view text);

/// `receive` is called later, and only if the clipboard holds text.
void read_clipboard(std::function<void(std::string)> receive);
void write_clipboard(std::string_view);

/// Hands an http or https address to the user's browser, without a shell. Anything else is refused.
Result<void> open_address(std::string_view);

/// Lets the next window that is opened or activated come to the front. `token` is the activation token of the process
/// through which the user asked for the window. An empty token has no effect.
void accept_activation(std::string const& token);

} // namespace toolkit
