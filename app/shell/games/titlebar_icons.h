#pragma once

#include "toolkit/element.h"

// Icons of the games list's title bar. They take the colour of the surrounding text.

namespace app::games_list {

/// A circular arrow, rotated clockwise by `turn`, where 1 is a full turn.
toolkit::Element refresh_spinner_icon(float turn = 0);
toolkit::Element check_mark_icon();
toolkit::Element menu_icon();
/// Three small squares in a row.
toolkit::Element waiting_dots();

} // namespace app::games_list
