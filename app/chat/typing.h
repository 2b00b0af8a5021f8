#pragma once

#include "app/state/client_view.h"

// Three rules hold for every typed line, whichever the game. Its text belongs to those who were shown at its first
// letter, and reaches them or nobody. An input gets the keys by an act of the user alone, and a sentence of which it
// has not heard every letter is not sent. What was not delivered comes back.

namespace app {

/// Before each frame that shows a game.
void follow_typing(OmbrivantelView&, toolkit::Window&);

/// Every key goes through here. `route` carries it out, or answers false to leave it to the focused input.
void follow_key(OmbrivantelView&, toolkit::Event const&, bool (*route)(OmbrivantelView&, toolkit::Event const&));

/// A key with nothing above the game's window. Answers whether it was taken.
bool handle_game_key(OmbrivantelView&, toolkit::Event const&);

/// After each click, wherever it went. `before` tells what covered the game.
void follow_click(OmbrivantelView&, toolkit::Window&, Cover before);

/// The "+" of a tab strip. What the composer held is shown as not sent.
void begin_join(OmbrivantelView&, toolkit::Window&);

} // namespace app
