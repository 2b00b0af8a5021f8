#pragma once

#include "app/state/games_picker.h"
#include "ui/products/game_card/metrics.h"

// The animations of the games screen, as pure functions of its mode and the time.

namespace app {

/// One card at one instant, relative to its place in the row. The defaults are a card at rest.
struct CardMotion {
    float opacity = 1;
    float x = 0, y = 0;
    float scale = 1;
    bool settled = true; ///< the card's entrance animation is over
};

/// The rest of the screen at one instant. The defaults are the screen at rest.
struct PickerMotion {
    std::optional<ProductKind> entering;
    float chrome_opacity = 1; ///< the opacity of the header and the key hints
    float chrome_offset = 0;
    float cover_reveal = 1;   ///< how far the dark cover has faded out
    float enter_progress = 0; ///< how far the background has changed to that of the chosen game
    float enter_fade = 0;     ///< the opacity of the entering panel
    float enter_bar = 0;
};

namespace games_list {

/// The distance from the row's left edge to a card's place. Games that aren't owned take up no space.
float slot_offset(GamesPicker const&, ProductKind card, ui::GameCardMetrics const&);

CardMotion tile_motion(GamesPicker const&, ProductKind card, ui::GameCardMetrics const&, Instant now);
PickerMotion picker_motion(GamesPicker const&, Instant now);

/// How far the backdrop has faded from the previous game's to the selected game's.
float backdrop_crossfade(GamesPicker const&, Instant now);

/// Whether the next frame would differ from this one.
bool is_moving(GamesPicker const&, Instant now);

} // namespace games_list
} // namespace app
