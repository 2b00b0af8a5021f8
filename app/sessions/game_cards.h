#pragma once

#include "app/state/client_view.h"

// Connects the sessions with the cards of the games list.

namespace app {

/// Stores the account that a game signed in with. The account of `leading_product` also decides which games get cards
/// and are queued to connect.
void apply_account_games(OmbrivantelView&, ProductKind, session::AccountSummary const&);

/// Shows cards for exactly the games with these program codes, and queues the ones that aren't connected.
void set_owned_codes(OmbrivantelView&, std::vector<std::string>);

/// Updates every card's state and texts from its game's session. A preview keeps its sample data.
void refresh_all_game_cards(OmbrivantelView&);

/// Handles a click on a card. Connects an offline game that isn't queued yet, ignores one that is connecting, and
/// enters any other.
void select_game(OmbrivantelView&, ProductKind card, Instant now);

} // namespace app
