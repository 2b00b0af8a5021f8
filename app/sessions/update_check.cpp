#include "app/sessions/update_check.h"

#include "app/sessions/notices.h"
#include "system/trace.h"
#include "toolkit/application.h"
#include "ui/products/modal/transitions.h"

#include <fmt/core.h>

namespace app {
namespace {

using State = UpdateDialogState;

constexpr Duration check_patience = 12s;

void show(UpdateDialog& dialog)
{
    dialog.visible = true;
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

void start_check(OmbrivantelView& view)
{
    auto& dialog = view.update_dialog;
    dialog.status.set_checking();
    dialog.manual_check_deadline = view.now() + check_patience;
    show(dialog);
    view.update_engine->send(UpdateCommand::Check);
}

void apply_update_event(OmbrivantelView& view, std::string const& event)
{
    trace_line("update event: " + event);
    auto& dialog = view.update_dialog;
    auto const news = read_update_event(dialog.status, event);
    if (news != UpdateNews::Pending)
        dialog.manual_check_deadline.reset();

    bool const tells_an_outcome = dialog.status.state == State::UpToDate || dialog.status.state == State::Failed;
    if (news == UpdateNews::Pending || news == UpdateNews::Answer)
        show(dialog);
    else if (is_open(dialog) && !tells_an_outcome)
        close_dialog(view);
    if (news == UpdateNews::Quit)
        toolkit::quit();
}

} // namespace

void request_update_check(OmbrivantelView& view)
{
    trace_line(fmt::format("manual update check requested: warning={} connection={} update={} overlay={}",
                           view.warning_visible(), view.active_session().status.connection_modal_open,
                           view.update_dialog.visible, view.shell_overlay.present()));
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
    auto const state = view.update_dialog.status.state;
    if (state == State::Available || state == State::Ready)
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
    view.update_dialog.manual_check_deadline.reset();
    close_dialog(view);
}

bool drain_update_events(OmbrivantelView& view)
{
    if (!view.update_engine)
        return false;
    bool any = false;
    for (; auto const event = view.update_engine->events.try_receive(); any = true)
        apply_update_event(view, *event);
    return any;
}

void give_up_update_check(OmbrivantelView& view)
{
    trace_line("manual update check timed out");
    auto& dialog = view.update_dialog;
    dialog.manual_check_deadline.reset();
    update_check_failed(dialog.status, "The update service did not respond. Please try again.");
    show(dialog);
}

} // namespace app
