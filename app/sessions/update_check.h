#pragma once

// Between the software-update dialog and the update engine.

namespace app {

struct OmbrivantelView;

/// Asks once for an update, unseen unless there is one, and holds the first connection back meanwhile.
void start_startup_check(OmbrivantelView&);

/// What "Check for Updates…" does. A client without an update engine says so.
void request_update_check(OmbrivantelView&);

/// The dialog's right button: checks again, or goes on with the offer. It does nothing while the engine is busy.
void update_primary_action(OmbrivantelView&);
/// Its left button, and Escape: stops the engine and closes the dialog.
void update_secondary_action(OmbrivantelView&);

/// Applies all that the engine has reported. Answers whether there was anything.
bool drain_update_events(OmbrivantelView&);

// For when `startup_check_deadline`, `manual_check_deadline` and `close_at` have come.
void give_up_startup_check(OmbrivantelView&);
void give_up_update_check(OmbrivantelView&);
void end_update_dialog(OmbrivantelView&);

} // namespace app
