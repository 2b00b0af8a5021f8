#pragma once

#include <cstdint>
#include <string_view>

namespace app {

namespace action {

inline constexpr std::string_view about = "ombrivantel::About";
inline constexpr std::string_view check_for_updates = "ombrivantel::CheckForUpdates";
inline constexpr std::string_view open_protocol_viewer = "ombrivantel::OpenProtocolViewer";
inline constexpr std::string_view open_settings = "ombrivantel::OpenSettings";
inline constexpr std::string_view quit = "ombrivantel::Quit";

} // namespace action

inline constexpr std::string_view no_protocol_viewer = "This version of Ombrivantel has no protocol viewer.";

/// The key bindings, the menus, and the handlers of the actions that need no window.
void install_application_actions();

/// As if that item of the dock's menu had been chosen. A number without an item does nothing.
void perform_dock_action(std::uint64_t number);

} // namespace app
