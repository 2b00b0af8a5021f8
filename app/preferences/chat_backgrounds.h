#pragma once

#include <array>
#include <string_view>

namespace app {

/// A picture that the user can choose as a background of the chat.
struct ChatBackground {
    std::string_view name;
    std::string_view image_path;
};

/// Preference files store row numbers, so the order never changes.
inline constexpr std::array<ChatBackground, 12> chat_background_table{{
    {"Deep Nebula", "images/backgrounds/deep-nebula.png"},
    {"Shakuras Nebula", "images/backgrounds/shakuras-nebula.png"},
    {"Swarm Horizon", "images/backgrounds/swarm-horizon.png"},
    {"Orc Standard", "images/backgrounds/wc3-orc-standard.png"},
    {"Ice Moon", "images/backgrounds/ice-moon.png"},
    {"Ringed Giant", "images/backgrounds/ringed-giant.png"},
    {"Amber Drift", "images/backgrounds/amber-drift.png"},
    {"Dune Dusk", "images/backgrounds/dune-dusk.png"},
    {"Frost Pass", "images/backgrounds/frost-pass.png"},
    {"Torch Hall", "images/backgrounds/torch-hall.png"},
    {"Moonlit Wood", "images/backgrounds/moonlit-wood.png"},
    {"Lake Keep", "images/backgrounds/lake-keep.png"},
}};

} // namespace app
