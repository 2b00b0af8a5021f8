#include "app/sessions/deadlines.h"

#include "app/sessions/notices.h"
#include "app/sessions/update_check.h"
#include "app/state/overlays.h"
#include "app/state/timing.h"
#include "ui/products/modal/transitions.h"

namespace app {
namespace {

using When = std::optional<Instant>;

When connection_modal_due(OmbrivantelView const& view)
{
    return earliest(view.sessions, [](ProductSession const& session) {
        return session.status.modal_close_due ? session.status.modal_close_due : session.status.modal_hide_at;
    });
}

void dismiss_connection_modals(OmbrivantelView& view, Instant now)
{
    for (auto& session : view.sessions) {
        auto& status = session.status;
        if (is_due(status.modal_hide_at, now))
            status.set_modal_open(false);
        if (is_due(status.modal_close_due, now)) {
            status.modal_close_due.reset();
            status.modal_hide_at = now + ui::modal::closing_time;
        }
    }
}

When disconnected_dialog_due(OmbrivantelView const& view)
{
    return earliest(view.sessions, [](ProductSession const& session) {
        auto const& closing = session.status.closing_error;
        return closing ? When(closing->close_at) : std::nullopt;
    });
}

void end_disconnected_dialogs(OmbrivantelView& view, Instant now)
{
    for (auto& session : view.sessions)
        if (auto& closing = session.status.closing_error; closing && closing->close_at <= now)
            closing.reset();
}

constexpr Deadline shared_deadlines[] = {
    {disconnected_dialog_due, end_disconnected_dialogs},
    {connection_modal_due, dismiss_connection_modals},
    {[](auto& view) { return view.warning_notice ? view.warning_notice->close_at : std::nullopt; },
     [](auto& view, Instant) { end_warning(view); }},
    {[](auto& view) { return view.update_dialog.close_at; }, [](auto& view, Instant) { end_update_dialog(view); }},
    {[](auto& view) { return view.update_dialog.startup_check_deadline; },
     [](auto& view, Instant) { give_up_startup_check(view); }},
    {[](auto& view) { return view.update_dialog.manual_check_deadline; },
     [](auto& view, Instant) { give_up_update_check(view); }},
    {[](auto& view) { return view.shell_overlay.close_at; },
     [](auto& view, Instant) { overlays::clear_overlay(view); }},
    {[](auto& view) { return view.games.next_board_step(); },
     [](auto& view, Instant now) { view.games.step_preview_state(now); }},
};

bool meet_each(std::span<Deadline const> deadlines, OmbrivantelView& view, Instant now)
{
    bool met_any = false;
    for (auto const& deadline : deadlines)
        for (; is_due(deadline.when(view), now); met_any = true)
            deadline.meet(view, now);
    return met_any;
}

} // namespace

bool meet_deadlines(OmbrivantelView& view, Instant now)
{
    bool met_any = meet_each(shared_deadlines, view, now);
    for (auto const& surface : view.surfaces)
        met_any |= meet_each(surface.deadlines, view, now);
    return met_any;
}

std::optional<Instant> next_deadline(OmbrivantelView const& view)
{
    auto const when = [&view](Deadline const& deadline) { return deadline.when(view); };
    auto const of_game = [&when](GameSurface const& surface) { return earliest(surface.deadlines, when); };
    return earliest(std::array{earliest(shared_deadlines, when), earliest(view.surfaces, of_game)}, std::identity{});
}

} // namespace app
