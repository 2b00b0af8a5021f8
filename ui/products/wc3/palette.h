/*
 * Names the colours that the Warcraft III elements share, as compile-time constants, so that a
 * shade is changed in one place for all of them.
 */
#pragma once

#include "toolkit/color.h"

/// The colours of Warcraft III: gold on stone.
namespace ui::wc3::palette {

using toolkit::Color;
using toolkit::rgb;

inline constexpr Color ground = rgb(0x0b0805);
inline constexpr Color stone = rgb(0x0f0a06);
inline constexpr Color stone_lit = rgb(0x1a1206);
inline constexpr Color edge = rgb(0x5e4a26);
inline constexpr Color edge_lit = rgb(0x8a6d3b);
inline constexpr Color gold = rgb(0xe8c874);
inline constexpr Color gold_bright = rgb(0xffe9a8);
inline constexpr Color green = rgb(0x7cc46a);
inline constexpr Color blood = rgb(0xa6322b);
inline constexpr Color alert = rgb(0xd4564a); ///< a lighter `blood` for text
inline constexpr Color warning = rgb(0xffd0b0);

// The three text colours go from the strongest to the faintest against the dark grounds.
inline constexpr Color text = rgb(0xf2e8d0);
inline constexpr Color text_quiet = rgb(0xc8b088);
inline constexpr Color text_aside = rgb(0x9c8a6e);

} // namespace ui::wc3::palette
