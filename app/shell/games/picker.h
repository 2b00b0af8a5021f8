#pragma once

#include "app/shell/games/context.h"
#include "ui/products/game_card/metrics.h"

namespace app::games_list {

/// The size of cards that lets three of them stand side by side in a window of this width.
ui::GameCardMetrics card_metrics(float window_width);

enum class Placement : std::uint8_t {
    Standalone, ///< takes the rest of its column
    OnBoard,    ///< as high as its content
};

/// The client's name, a card for each owned game and the key hints, over the art of the selected game.
toolkit::Element render_games_picker(GamesContext const&, Placement);

} // namespace app::games_list
