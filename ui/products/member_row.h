#pragma once

#include "toolkit/text.h"

namespace ui {

struct MemberRowLook {
    std::string_view id;
    float height, side_padding, gap, dot_size;
    toolkit::Color selected_ground, selected_edge, hovered_ground;
    toolkit::Color name, heading;
    toolkit::Family detail_font;
    float detail_size, heading_size;
    float dimmed_hovered_opacity, glow_alpha;
};

/// The row of a person in the roster. It is highlighted under the pointer, and can be clicked.
struct MemberRow {
    uint64_t member_id = 0;
    toolkit::Element portrait; ///< with its frame
    toolkit::Element clan_tag; ///< before the name
    std::string_view name;
    std::string_view detail; ///< below the name; may be empty
    toolkit::Color detail_color;
    toolkit::Element badge; ///< before the status dot
    toolkit::Color dot_color;
    bool glowing = false, dimmed = false, selected = false;
    toolkit::Listener on_click; ///< without one, the row ignores the pointer, as it does while it slides out

    toolkit::Element render(MemberRowLook const&) const;
};

/// The heading above a group of members, at the bottom of its parent.
toolkit::Element heading_row(MemberRowLook const&, std::string_view words);

} // namespace ui
