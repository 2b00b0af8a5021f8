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

/// A person in the roster, who lights up under the pointer and can be clicked.
struct MemberRow {
    uint64_t member_id = 0;
    toolkit::Element portrait; ///< with its frame
    toolkit::Element clan_tag; ///< before the name
    std::string_view name;
    std::string_view detail; ///< below the name; none if it is empty
    toolkit::Color detail_color;
    toolkit::Element badge; ///< before the dot
    toolkit::Color dot_color;
    bool glowing = false, dimmed = false, selected = false;
    toolkit::Listener on_click; ///< without one it is a still picture, as a row that is leaving

    toolkit::Element render(MemberRowLook const&) const;
};

/// The line above the members, at the bottom of its parent.
toolkit::Element heading_row(MemberRowLook const&, std::string_view words);

} // namespace ui
