#pragma once

#include "toolkit/image.h"

namespace ui {

inline constexpr float top_bar_height = 43;

/// The bar across the top of a shell, with `background` stretched over it if there is one.
toolkit::Element top_bar(toolkit::Image background = {});
toolkit::Element wc3_title_bar_base();

toolkit::Element pane_caption(std::string_view);
/// A glowing gold square, which the caller may round into a dot.
toolkit::Element indicator_dot();

} // namespace ui
