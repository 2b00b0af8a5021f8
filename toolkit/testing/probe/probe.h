#pragma once

#include "toolkit/color.h"
#include "toolkit/geometry.h"

#include <string_view>

/// The positions of the elements in the window of the program `toolkit_probe`.
namespace toolkit::probe {

constexpr Size size{400, 300}, min_size{380, 280};
constexpr Rect title_bar{0, 0, 280, 40}, maximise_button{280, 0, 40, 40}, close_button{320, 0, 40, 40};
constexpr Rect button{20, 60, 80, 40}, drag_source{120, 60, 80, 40}, drop_target{220, 60, 80, 40};
constexpr Rect list{20, 120, 200, 100}, editor{20, 240, 300, 24}, note{20, 268, 300, 24};
constexpr Color ground = rgb(0x102030), hovered = rgb(0x4080c0);
constexpr uint64_t payload = 42;
constexpr std::string_view shortcut = "ㅋ";

} // namespace toolkit::probe
