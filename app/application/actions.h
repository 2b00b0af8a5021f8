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

/// The key bindings, the menus, and the handlers of the actions that need no window.
void install_application_actions();

/// The handlers of the actions that concern the main window. They end with it.
void install_window_actions(toolkit::Window&, OmbrivantelView&);

/// As if that item of the dock's menu had been chosen, with the main window in front if it is still open. A number
/// without an item does nothing.
void perform_dock_action(std::uint64_t number);

} // namespace app
