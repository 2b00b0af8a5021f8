#pragma once

#include <cstdint>
#include <string_view>

namespace toolkit {
class Window;
}

namespace app {

struct OmbrivantelView;

namespace action {

inline constexpr std::string_view about = "ombrivantel::About";
inline constexpr std::string_view check_for_updates = "ombrivantel::CheckForUpdates";
inline constexpr std::string_view open_protocol_viewer = "ombrivantel::OpenProtocolViewer";
inline constexpr std::string_view open_settings = "ombrivantel::OpenSettings";
inline constexpr std::string_view quit = "ombrivantel::Quit";

} // namespace action

/// Installs key bindings, menus, and the handlers of actions that need no window.
void install_application_actions();

/// Installs the handlers of the main window's actions, for as long as that window exists.
void install_window_actions(toolkit::Window&, OmbrivantelView&);

/// Raises the main window, if it is still open, and performs the dock menu item with this number. Numbers without an
/// item only raise the window.
void perform_dock_action(std::uint64_t number);

} // namespace app
