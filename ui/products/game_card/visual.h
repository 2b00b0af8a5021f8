#pragma once

#include "system/clock.h"
#include "ui/products/games.h"

namespace ui {

/// The look of a game card at one instant. Weights and opacities run from 0 to 1.
struct GameCardVisual {
    /// The duration of the longest transition.
    static constexpr Duration settling_time = 2s;

    /// Texts change at once; each colour and weight has a transition with its own duration.
    static GameCardVisual compute(GameProduct const&, GameCardState from, GameCardState to, Instant changed_at,
                                  Instant now);

    GameCardState state;
    std::string status_line;
    std::string_view verb;
    std::optional<std::string_view> clan_tag;
    bool grayscale;

    toolkit::Color edge_color;
    toolkit::Color text_color;   ///< of the title
    toolkit::Color accent_color; ///< of the status line
    float glow;
    float opacity;
    float emphasis; ///< the opacity of the button

    float art_opacity;
    float art_bleed; ///< pixels by which the zoomed art extends beyond each side of its area
    float error_tint;
    float connected;
    float signal_lost;
    float scan;
    float floor;
    float progress; ///< of the floor line's bar
};

namespace game_card {

/// Whether a layer of this weight is visible enough to be built.
constexpr bool shows(float weight)
{
    return weight > 0.01f;
}

/// The status line for a state, made of the game's sample texts.
std::string status_text(GameProduct const&, GameCardState);

} // namespace game_card
} // namespace ui
