#pragma once

#include "toolkit/element.h"

// Spaced-out capitals: a row with one cell for each character, which inherits the row's text style.

namespace ui {

toolkit::Element letter_spaced_label(std::string_view text, float gap, float space_width);

/// Makes `container` a letter-spaced row with narrow spaces, and appends the cells to its children.
toolkit::Element letter_spaced_text(std::string_view text, float gap, toolkit::Element container = toolkit::div());

} // namespace ui
