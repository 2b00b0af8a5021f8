#pragma once

#include "toolkit/element.h"

// Style presets for windows made of lists and panes. The caller may override any style.

namespace ui {

/// The outermost box of a window.
toolkit::Element pattern_frame_style();
/// A pane's column. It has no border until the caller names the sides, with `pattern_border_color`.
toolkit::Element pattern_cell_style();
/// A pane's header bar.
toolkit::Element pattern_pane_style();
/// The trailing end of a header bar.
toolkit::Element pattern_row_style();
/// A border along the edges of the parent, for the hovered pane.
toolkit::Element pattern_fill_style();
toolkit::Element pattern_search_field_style(bool focused);

inline constexpr toolkit::Color pattern_border_color = toolkit::rgb(0x133e5b);

} // namespace ui
