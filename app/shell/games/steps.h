#pragma once

#include "app/shell/games/context.h"

// What moves the games list from one state to the next: time, keys and the pointer.

namespace app::games_list {

/// Once a frame, before anything is drawn. Sets `entered` when the entering transition is over.
void advance_mode(GamesPicker&, Instant now);

/// Likewise for the title bar's passing states. Answers whether one of them is still on.
bool advance_titlebar(GamesPicker&, AccountStanding const&, Instant now);

void handle_key(GamesPicker&, std::string_view key, GamesActions const&, Instant now);

/// The pointer selects the card it enters.
void on_card_hover(GamesPicker&, ProductKind card, bool inside, Instant now);

} // namespace app::games_list
