#pragma once

// Connects the software-update dialog with the update engine.

namespace app {

struct OmbrivantelView;

/// Checks for an update in the background, and delays the first connection until the check has ended. Shows the dialog
/// only if there is an update.
void start_startup_check(OmbrivantelView&);

/// Handles "Check for Updates…". Shows a notice if the client has no update engine.
void request_update_check(OmbrivantelView&);

/// The dialog's right button: starts a check, or the next step of the update. Does nothing while the engine is busy.
void update_primary_action(OmbrivantelView&);
/// The dialog's left button and Escape: dismisses the check or update and closes the dialog.
void update_secondary_action(OmbrivantelView&);

/// Handles all events from the update engine. Returns whether there were any.
bool drain_update_events(OmbrivantelView&);

// Handlers for when `startup_check_deadline`, `manual_check_deadline` and `close_at` are due.
void give_up_startup_check(OmbrivantelView&);
void give_up_update_check(OmbrivantelView&);
void end_update_dialog(OmbrivantelView&);

} // namespace app
