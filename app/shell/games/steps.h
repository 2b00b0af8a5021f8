#pragma once

#include "app/shell/games/context.h"

// State changes of the games list that are caused by time, keys and the pointer.

namespace app::games_list {

/// Starts and ends the transitions of the games list. Called before each frame. Sets `entered` when the entering
/// transition is over.
void advance_mode(GamesPicker&, Instant now);

/// Ends temporary states of the title bar that have expired. Returns whether any is left.
bool advance_titlebar(GamesPicker&, AccountStanding const&, Instant now);

void handle_key(GamesPicker&, std::string_view key, GamesActions const&, Instant now);

/// Selects a card when the pointer enters it.
void on_card_hover(GamesPicker&, ProductKind card, bool inside, Instant now);

} // namespace app::games_list
