#pragma once

#include "toolkit/color.h"

/// Colours of the games screen that are the same for every game.
namespace app::games_list::palette {

using toolkit::rgb;

inline constexpr toolkit::Color night = rgb(0x04060a);
inline constexpr toolkit::Gradient ground{.from = rgb(0x10141c), .to = rgb(0x05070a), .to_at = 0.65f};
inline constexpr toolkit::Color hairline = rgb(0x1a2028);
inline constexpr toolkit::Color name = rgb(0xe6edf7);
inline constexpr toolkit::Color motto = rgb(0x8fa2ba);
inline constexpr toolkit::Color message = rgb(0x6e7a8c);
inline constexpr toolkit::Color hint = rgb(0xa0aec4); // light enough for the brightest backdrop
inline constexpr toolkit::Color entering_track = toolkit::rgba(0x133e5b99);

} // namespace app::games_list::palette
