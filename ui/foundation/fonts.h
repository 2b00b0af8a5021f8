/*
 * Looks up each font family by name once, when the constants are initialised; being inline, they
 * are shared by all files that include them.
 */
#pragma once

#include "toolkit/text.h"

/// The client's typefaces.
namespace ui::fonts {

inline toolkit::Family const body = toolkit::family("BlizzardGlobal");
inline toolkit::Family const eurostile = toolkit::family("Eurostile");
inline toolkit::Family const eurostile_extended = toolkit::family("Eurostile Extd");
inline toolkit::Family const friz_quadrata = toolkit::family("Friz Quadrata TT");
inline toolkit::Family const code = toolkit::family("Menlo");

inline constexpr int bold = 700;

} // namespace ui::fonts
