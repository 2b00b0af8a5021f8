/*
 * Gives the window's colours one definition each, as compile-time constants that other constants
 * can build on. Users make their own tints with `with_alpha`.
 */
#pragma once

#include "toolkit/color.h"

/// The colours that many pieces of the StarCraft II window share.
namespace ui::sc2::palette {

inline constexpr auto text = toolkit::rgb(0xd6e0f0);
inline constexpr auto text_bright = toolkit::rgb(0xe6f9ff);
inline constexpr auto text_soft = toolkit::rgb(0xa9b8cc);
inline constexpr auto text_dim = toolkit::rgb(0x7d8fa8);
inline constexpr auto white = toolkit::rgb(0xffffff);

inline constexpr auto accent = toolkit::rgb(0x33a8f0);
inline constexpr auto accent_light = toolkit::rgb(0x6bc2f2);
inline constexpr auto green = toolkit::rgb(0x47d184);
inline constexpr auto on_green = toolkit::rgb(0x0a1f12); ///< letters on a green ground
inline constexpr auto party_text = toolkit::rgb(0xc8e8d4);
inline constexpr auto clan = toolkit::rgb(0xf0aa64);
// The selection highlights of the roster spell out this colour, `clan_edge` and `selected_ground`
// again with an alpha byte, so a change here has to be repeated there.
inline constexpr auto clan_ground = toolkit::rgb(0x3b2410);
inline constexpr auto clan_edge = toolkit::rgb(0xd68b43);
inline constexpr auto pink = toolkit::rgb(0xf092c4);
inline constexpr auto whisper = toolkit::rgb(0xc084e8);
inline constexpr auto alert = toolkit::rgb(0xff6b63);

inline constexpr auto panel = toolkit::rgb(0x0b121a);
inline constexpr auto panel_edge = toolkit::rgb(0x133e5b);
inline constexpr auto selected_ground = toolkit::rgb(0x12315e);
// A fainter `selected_ground`, so it follows that colour and must stay below it.
inline constexpr auto hovered_ground = selected_ground.with_alpha(0.35f);

} // namespace ui::sc2::palette
