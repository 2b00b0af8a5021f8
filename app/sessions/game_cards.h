#pragma once

#include "app/state/client_view.h"

// Where the sessions and the games list meet.

namespace app {

/// Takes in the account that a game signed in with. That of the leading game is the client's: its games get their cards
/// and queue up to connect.
void apply_account_games(OmbrivantelView&, ProductKind, session::AccountSummary const&);

/// Gives cards to these games, and takes the others' away.
void set_owned_codes(OmbrivantelView&, std::vector<std::string>);

/// Brings every card's state and texts in step with its session. A preview keeps its samples.
void refresh_all_game_cards(OmbrivantelView&);

/// A click on a card: connects its game if need be, and else enters it.
void select_game(OmbrivantelView&, ProductKind card, Instant now);

} // namespace app
