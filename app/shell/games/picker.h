#pragma once

#include "app/shell/games/context.h"

namespace app::games_list {

enum class Placement : std::uint8_t {
    Standalone, ///< takes the rest of its column
    OnBoard,    ///< as high as its content
};

/// The client's name, a card for each owned game and the key hints, over the art of the selected game.
toolkit::Element render_games_picker(GamesContext const&, Placement);

} // namespace app::games_list
