#pragma once

#include "app/state/client_view.h"

// Starting and stopping the games' connections.

namespace app {

/// Starts connecting a game, unless it is connecting or connected already. Open overlays stay open.
void connect(OmbrivantelView&, ProductKind);
/// Does the same as `connect`, at the user's request.
void reconnect(OmbrivantelView&, ProductKind);

/// Handles RETRY and SIGN IN on a game's card. Once signed in, games other than `leading_product` are queued.
void retry_card(OmbrivantelView&, ProductKind);
bool is_queued(OmbrivantelView const&, ProductKind);

/// If another game's sign-in window is open, waits until that window closes: the user may be typing there.
void open_sign_in_window(OmbrivantelView&, session::WebSignInRequest);
/// Closes this game's sign-in window and opens the next one in the queue. Another game's window stays open.
void close_sign_in_window(OmbrivantelView&, ProductKind);

/// Resets a game's state once its connection attempt or session has ended. Sends nothing to the worker.
void go_offline(OmbrivantelView&, ProductSession&);

/// The connection modal's button: cancels the active game's connection while it is under way, else reconnects.
void connection_action(OmbrivantelView&);

/// Disconnects and reconnects all games of the account.
void refresh_games(OmbrivantelView&);

/// Handles the sign-out control. Only a second press within three seconds signs out of every game, and then asks for a
/// fresh sign-in.
void press_sign_out(OmbrivantelView&);

/// Connects the next game in the queue once the previous one has reported its account or failed. Returns whether
/// anything changed.
bool serve_connection_queue(OmbrivantelView&);

} // namespace app
