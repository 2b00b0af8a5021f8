#pragma once

#include "toolkit/color.h"

/// The colours of the toolkit's own menus and message boxes.
namespace toolkit::dialog_palette {

constexpr Color ground = rgb(0x0e1620);
constexpr Color edge = rgb(0x2c445d);
constexpr Color ink = rgb(0xd6e0f0);
constexpr Color heading = rgb(0x7d8fa8);
constexpr Color highlight = rgb(0x1d3a5c);
constexpr Color shade = rgba(0x000000a0);

} // namespace toolkit::dialog_palette
