/*
 * Connects the update engine with its dialog, and holds back the first connection until the
 * startup check is settled. Events from the engine change the dialog's status first; the kind of
 * news then decides whether the dialog opens, closes or stays as it is. A check at startup and one
 * that the user asks for have separate deadlines. The deferred connection starts when the startup
 * check brings no offer or times out, or else when the dialog has ended.
 */
#include "app/sessions/update_check.h"

#include "app/sessions/connection.h"
#include "app/sessions/notices.h"
#include "system/trace.h"
#include "toolkit/application.h"
#include "ui/products/modal/transitions.h"

#include <fmt/core.h>

namespace app {
namespace {

using State = UpdateDialogState;

constexpr Duration check_timeout = 12s;
constexpr auto no_response = "The update service did not respond. Please try again.";

// Also rescues a dialog in the middle of its closing animation, since clearing `close_at` makes it
// open again.
void show(UpdateDialog& dialog)
{
    dialog.visible = dialog.followed = true;
    dialog.close_at.reset();
}

bool is_open(UpdateDialog const& dialog)
{
    return dialog.visible && !dialog.closing();
}

void close_dialog(OmbrivantelView& view)
{
    view.update_dialog.close_at = view.now() + ui::modal::closing_time;
}

// Clears the flag before connecting, so that the several paths which lead here start the
// connection once.
void release_deferred_connection(OmbrivantelView& view)
{
    if (!view.update_dialog.deferred_connection)
        return;
    view.update_dialog.deferred_connection = false;
    trace_line("starting deferred Battle.net connection");
    connect(view, leading_product);
}

void start_check(OmbrivantelView& view)
{
    auto& dialog = view.update_dialog;
    dialog.status.set_checking();
    show(dialog);
    // No manual deadline is set in this case, so the startup deadline also covers the user's
    // request.
    if (dialog.startup_check_deadline)
        return; // The startup check is still running, and its result is used.
    dialog.manual_check_deadline = view.now() + check_timeout;
    view.update_engine->send(UpdateCommand::Check);
}

// An offer leaves the connection deferred until the dialog ends. Any other answer releases it at
// once and leaves the dialog alone, which may be open if the user asked for a check meanwhile.
void take_startup_answer(OmbrivantelView& view, bool is_offer)
{
    view.update_dialog.startup_check_deadline.reset();
    if (is_offer)
        show(view.update_dialog);
    else
        release_deferred_connection(view);
}

/// Only an offer opens a dialog that the user has closed or never asked for. Late news, such as progress after a
/// cancel, leaves the dialog closed.
void show_or_close(OmbrivantelView& view, UpdateNews news, bool is_offer)
{
    auto& dialog = view.update_dialog;
    // A result such as "up to date" must stay readable, so a dismissal by the engine doesn't close
    // the dialog over it.
    bool const tells_an_outcome = dialog.status.state == State::UpToDate || dialog.status.state == State::Failed;
    if (news == UpdateNews::Dismissal || news == UpdateNews::Quit) {
        if (is_open(dialog) && !tells_an_outcome)
            close_dialog(view);
    } else if (is_offer || dialog.followed) {
        show(dialog);
    }
}

void apply_update_event(OmbrivantelView& view, std::string const& event)
{
    trace_line("update event: " + event);
    auto& dialog = view.update_dialog;
    // Has to come first: it updates the status, which the lines below and `show_or_close` read.
    auto const news = read_update_event(dialog.status, event);
    bool const is_offer = news == UpdateNews::Answer && dialog.status.state == State::Available;
    if (news != UpdateNews::Pending)
        dialog.manual_check_deadline.reset();
    // Stays true from the first `Ready` until a dismissal, even through a failure. If `Ready` is
    // followed by `Failed`, the primary button therefore proceeds with the staged update instead
    // of checking again.
    dialog.staged = news != UpdateNews::Dismissal && (dialog.staged || dialog.status.state == State::Ready);

    // During the startup check, pending news neither opens the dialog nor ends the wait.
    if (!dialog.startup_check_deadline)
        show_or_close(view, news, is_offer);
    else if (news != UpdateNews::Pending)
        take_startup_answer(view, is_offer);
    // Comes last, when the dialog and the deferred connection have been dealt with.
    if (news == UpdateNews::Quit)
        toolkit::quit();
}

} // namespace

// The deadline and the deferral are set before the command goes out, so its answer is taken as the
// startup answer.
void start_startup_check(OmbrivantelView& view)
{
    trace_line("starting startup update check");
    view.update_dialog.startup_check_deadline = view.now() + check_timeout;
    view.update_dialog.deferred_connection = true;
    view.update_engine->send(UpdateCommand::Check);
}

void request_update_check(OmbrivantelView& view)
{
    trace_line(fmt::format("manual update check requested: warning={} connection={} update={} overlay={}",
                           view.warning_visible(), view.active_session().status.connection_modal_open,
                           view.update_dialog.visible, view.shell_overlay.present()));
    // `visible` stays true during the closing animation, so a request in that time is ignored too.
    if (view.update_dialog.visible)
        return;
    if (view.update_engine)
        start_check(view);
    else if (view.switches.preview_update)
        show(view.update_dialog);
    else
        show_plain_notice(view, "Software update", "Automatic updates are available in packaged application builds.");
}

void update_primary_action(OmbrivantelView& view)
{
    if (!view.update_engine || !is_open(view.update_dialog))
        return;
    // A copy, because `set_downloading` below changes the status. The decision about `Proceed`
    // must still see `Available`.
    auto const state = view.update_dialog.status.state;
    // Disables the button before the engine reports progress. Otherwise the second click of a double click would also
    // order the relaunch.
    if (state == State::Available)
        view.update_dialog.status.set_downloading();
    // A failure has two meanings: with a staged update the button tries to proceed, without one it
    // starts a new check.
    if (state == State::Available || state == State::Ready || (state == State::Failed && view.update_dialog.staged))
        view.update_engine->send(UpdateCommand::Proceed);
    else if (state == State::Idle || state == State::UpToDate || state == State::Failed)
        start_check(view);
}

void update_secondary_action(OmbrivantelView& view)
{
    if (!is_open(view.update_dialog))
        return;
    if (view.update_engine)
        view.update_engine->send(UpdateCommand::Dismiss);
    // Otherwise the deadline would open the dialog again with a failure after the user has closed
    // it.
    view.update_dialog.manual_check_deadline.reset();
    // From now on progress news leaves the dialog closed, and just a new offer or another request
    // opens it.
    view.update_dialog.followed = false;
    close_dialog(view);
}

bool drain_update_events(OmbrivantelView& view)
{
    if (!view.update_engine)
        return false;
    bool any = false;
    // `any` is set in the loop's step, so it becomes true after the first event that was applied.
    for (; auto const event = view.update_engine->events.try_receive(); any = true)
        apply_update_event(view, *event);
    return any;
}

// Startup goes on without an answer. Later events are then handled as ordinary news, so a late
// offer still opens the dialog.
void give_up_startup_check(OmbrivantelView& view)
{
    trace_line("startup update check timed out; continuing startup");
    auto& dialog = view.update_dialog;
    dialog.startup_check_deadline.reset();
    // The user sees the failure if the dialog was opened during the check. Otherwise the timeout
    // passes silently.
    if (dialog.visible)
        update_check_failed(dialog.status, no_response);
    release_deferred_connection(view);
}

// Records the failure and opens the dialog to show it.
void give_up_update_check(OmbrivantelView& view)
{
    trace_line("manual update check timed out");
    auto& dialog = view.update_dialog;
    dialog.manual_check_deadline.reset();
    update_check_failed(dialog.status, no_response);
    show(dialog);
}

void end_update_dialog(OmbrivantelView& view)
{
    auto& dialog = view.update_dialog;
    dialog.visible = false;
    dialog.close_at.reset();
    dialog.status.notes.clear_selection();
    // An offer from the startup check has kept the connection waiting until this point. Without a
    // deferred connection this does nothing.
    release_deferred_connection(view);
}

} // namespace app
