#pragma once

#include "app/state/client_view.h"

// Starting and stopping the games' connections.

namespace app {

/// Unless it is under way already. What the user has opened meanwhile stays open.
void connect(OmbrivantelView&, ProductKind);
/// Likewise, but by the user's own wish, which clears the screen for it.
void reconnect(OmbrivantelView&, ProductKind);

/// A card's RETRY or SIGN IN. Behind the leading game, the others connect in turn.
void retry_card(OmbrivantelView&, ProductKind);
bool is_queued(OmbrivantelView const&, ProductKind);

/// At once, or when the window that another game has open closes: somebody may be typing in that one.
void open_sign_in_window(OmbrivantelView&, session::WebSignInRequest);
/// Another game's stays open.
void close_sign_in_window(OmbrivantelView&, ProductKind);

/// Lets go of all that belonged to the session's attempt. The worker is told nothing.
void go_offline(OmbrivantelView&, ProductSession&);

/// The connection modal's button: cancels the active game's connection while it is under way, else reconnects.
void connection_action(OmbrivantelView&);

/// Drops the connections of all the account's games and makes them anew.
void refresh_games(OmbrivantelView&);

/// The first press arms the control. A second one soon after signs out of every game and asks for a fresh sign-in.
void press_sign_out(OmbrivantelView&);

/// Connects the next game in the queue once the one before has reported its account or given up. Answers whether
/// anything changed.
bool serve_connection_queue(OmbrivantelView&);

} // namespace app
