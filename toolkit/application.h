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
/// Closes all windows and makes `run` return, once the running listener or task has.
void quit();

/// The time that frames and tasks go by. In tests it moves only when told to.
Instant now();

/// `keys` is a key name behind any of "ctrl-", "alt-", "shift-" and "super-". With a context, the binding holds only
/// while the focus is within an element of that `key_context`. A later binding wins over an earlier one.
void bind_key(std::string_view keys, std::string_view action, std::string_view context = {});
/// Handles an action that no element and no window took.
void on_action(std::string_view action, std::function<void()>);
/// Offers an action to the focused element and its ancestors, then to the windows, then to the application, as a menu
/// does. The focus stays where it is. Answers whether anyone took it.
bool perform(std::string_view action);

struct MenuItem {
    std::string label, action; ///< both empty for a separator
};

struct Menu {
    std::string title;
    std::vector<MenuItem> items;
};

/// Every window shows these on F10 and on a right click in its `Area::Drag`.
void set_menus(std::vector<Menu>);

/// Opens a small window with the text and an OK button, and returns at once.
void show_message(std::string_view title, std::string_view text);

/// `receive` is called later, and only if the clipboard holds text.
void read_clipboard(std::function<void(std::string)> receive);
void write_clipboard(std::string_view);

/// Hands an http or https address to the user's browser, without a shell. Anything else is refused.
Result<void> open_address(std::string_view);

/// The next window that opens or is activated may come to the front: the user has asked for it through another process,
/// and this is the token that the desktop started that one with. An empty one gives no leave.
void accept_activation(std::string const& token);

} // namespace toolkit
