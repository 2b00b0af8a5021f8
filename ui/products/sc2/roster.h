#pragma once

#include "ui/products/sc2/person.h"

namespace ui::sc2 {

inline constexpr float roster_row_height = 40;

/// The row of a person, with a tooltip that names the channel. Without a listener, the row ignores the pointer.
toolkit::Element roster_row(Sc2RosterEntry const&, std::string_view channel, bool selected, toolkit::Listener on_click);
toolkit::Element header_row(RosterGroup, size_t count);

} // namespace ui::sc2
