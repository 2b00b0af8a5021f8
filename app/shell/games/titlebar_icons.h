#pragma once

#include "toolkit/element.h"

// They take the colour of the text around them.

namespace app::games_list {

/// An arrow around a circle, `turn` of a full turn clockwise from rest.
toolkit::Element refresh_spinner_icon(float turn = 0);
toolkit::Element check_mark_icon();
toolkit::Element menu_icon();
/// Three small squares in a row.
toolkit::Element waiting_dots();

} // namespace app::games_list
