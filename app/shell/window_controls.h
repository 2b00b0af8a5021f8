#pragma once

#include "toolkit/window.h"
#include "ui/products/bars.h"

namespace app {

/// The width that a title bar keeps free for the window's buttons.
inline constexpr float window_controls_width = 3 * 46;

/// The buttons for minimise, maximise or restore, and close, for the right end of a title bar.
/// The buttons have the same height in every bar, so that they never move. Their glyphs are centred on `bar_height`.
toolkit::Element render_window_controls(toolkit::Window const&, float bar_height = ui::top_bar_height);

/// A strip for dragging the window, with the window's buttons. For screens that hide the title bar or have none.
toolkit::Element bare_title_bar(toolkit::Window const&, float bar_height = ui::top_bar_height);

} // namespace app
