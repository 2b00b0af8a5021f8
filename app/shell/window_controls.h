#pragma once

#include "toolkit/window.h"
#include "ui/products/bars.h"

namespace app {

/// The width that a title bar keeps free for the window's buttons.
inline constexpr float window_controls_width = 3 * 46;

/// Minimise, maximise or restore, and close, for the right end of a title bar that the window draws itself.
/// They are equally high in every bar, so that they are always in the same place; their glyphs are centred on the bar.
toolkit::Element render_window_controls(toolkit::Window const&, float bar_height = ui::top_bar_height);

/// A strip to move the window by, with the window's buttons at its end: for what hides the title bar or has none.
toolkit::Element bare_title_bar(toolkit::Window const&, float bar_height = ui::top_bar_height);

} // namespace app
