#pragma once

#include "core/capture/direction.h"
#include "toolkit/color.h"

#include <string_view>

/// The colours that several panes share.
namespace app::protocol_viewer::palette {

inline constexpr toolkit::Color pane_edge = toolkit::rgb(0x17384d);
inline constexpr toolkit::Color rule = toolkit::rgb(0x102a3b);
inline constexpr toolkit::Color quiet_text = toolkit::rgb(0x6b8498);
inline constexpr toolkit::Color header_detail = toolkit::rgb(0x8fa8bb);
inline constexpr toolkit::Color accent = toolkit::rgb(0x6bc2f2);

constexpr toolkit::Color of(inspect::Direction direction)
{
    return toolkit::rgb(direction == inspect::Direction::Outgoing ? 0xf0aa64 : 0x47d184);
}

/// The same label always has the same colour.
toolkit::Color service_colour(std::string_view label);

} // namespace app::protocol_viewer::palette
