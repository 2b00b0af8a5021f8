#pragma once

#include "toolkit/color.h"

/// The colours of the red console in StarCraft: Remastered.
namespace ui::scr::palette {

using toolkit::Color;
using toolkit::rgb;

inline constexpr Color ground = rgb(0x040302);
inline constexpr Color red = rgb(0xc93a2c); ///< for edges and rules, mostly translucent
inline constexpr Color hot = rgb(0xff6a58); ///< for elements that are focused or open
inline constexpr Color accent = rgb(0xff8a78);
inline constexpr Color accent_soft = rgb(0xd88070);
inline constexpr Color ember = rgb(0xb04a3e);
inline constexpr Color amber = rgb(0xd0a94f);
inline constexpr Color alert = rgb(0xe35f4e);
inline constexpr Color selection = toolkit::rgba(0x4a140eeb);

inline constexpr Color text = rgb(0xf0e6da);
inline constexpr Color text_bright = rgb(0xffd0c8);
inline constexpr Color text_quiet = rgb(0xb8aca2);
inline constexpr Color text_aside = rgb(0x8a7c70);
inline constexpr Color text_dim = rgb(0x8a5a50);

} // namespace ui::scr::palette
