#pragma once

#include "toolkit/element.h"
#include "ui/products/game_card/metrics.h"
#include "ui/products/game_card/visual.h"

namespace ui {

namespace game_card {

/// The upper part of a card: the game's art and title, and the layers that show the card's state.
toolkit::Element status_layer(GameProduct const&, GameCardVisual const&, GameCardMetrics const&);

/// The bar above the design board.
toolkit::Element gallery_header();

} // namespace game_card

/// Backdrops made of a game's art, which cover their parent.
namespace games_picker {

/// The faint backdrop behind the cards.
toolkit::Element dim_layer(GameProduct const&, float opacity);
/// The stronger backdrop of the screen that is shown while a game is entered.
toolkit::Element scrim(GameProduct const&, float opacity);

} // namespace games_picker
} // namespace ui
