#pragma once

#include "ui/products/sc2/person.h"

namespace ui::sc2 {

inline constexpr float roster_row_height = 40;

/// With a tooltip that names the channel. Without a listener it is a still picture.
toolkit::Element roster_row(Sc2RosterEntry const&, std::string_view channel, bool selected, toolkit::Listener on_click);
toolkit::Element header_row(RosterGroup, size_t count);

} // namespace ui::sc2
