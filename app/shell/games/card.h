#pragma once

#include "app/shell/games/context.h"
#include "app/shell/games/motion.h"

namespace app::games_list {

/// A game's card with the texts of its session. If the account doesn't own the game, the card is greyed out and ignores
/// the pointer.
toolkit::Element render_game_card(GamesContext const&, ProductKind card, ui::GameCardMetrics, CardMotion const&);

} // namespace app::games_list
