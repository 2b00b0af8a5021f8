#pragma once

#include "ui/products/sc2/person.h"

namespace ui::sc2 {

inline constexpr float roster_row_height = 40;

/// It glows for those who are likely to answer.
toolkit::Element presence_dot(PresenceStatus);

/// A person in the roster, who lights up under the pointer, shows a tooltip and can be clicked.
struct RosterRow {
    Sc2RosterEntry const& entry;
    std::string_view channel;
    bool selected = false;
    toolkit::Listener on_click;

    toolkit::Element render() const;
};

/// The same row as a still picture.
toolkit::Element render_row_body(Sc2RosterEntry const&, bool selected);

/// "FRIENDS — 12", at the bottom of its parent.
toolkit::Element render_section_header(RosterGroup, size_t count);

} // namespace ui::sc2
