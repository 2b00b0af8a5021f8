#include "app/sessions/deadlines.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/roster.h"
#include "app/sessions/connection.h"
#include "app/sessions/notices.h"
#include "app/sessions/update_check.h"
#include "app/shell/games/design_board.h"
#include "app/shell/games/steps.h"
#include "app/shell/overlays.h"
#include "app/state/timing.h"
#include "system/trace.h"
#include "ui/products/modal/transitions.h"

namespace app {
namespace {

using When = std::optional<Instant>;

template <class Items>
When earliest(Items const& items, auto deadline_of)
{
    When first;
    for (auto const& item : items)
        if (When const deadline = deadline_of(item); deadline && (!first || *deadline < *first))
            first = deadline;
    return first;
}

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
            status.connection_modal_closing = true;
            status.modal_hide_at = now + ui::modal::closing_time;
        }
    }
}

void end_update_dialog(OmbrivantelView& view, Instant)
{
    auto& dialog = view.update_dialog;
    dialog.visible = false;
    dialog.close_at.reset();
    dialog.status.notes.clear_selection();
    if (std::exchange(dialog.deferred_connection, false)) {
        trace_line("starting deferred Battle.net connection");
        reconnect(view, ProductKind::StarCraft2);
    }
}

When closing_tab_due(OmbrivantelView const& view)
{
    auto const& closing = view.sc2_ui.closing_tab;
    return closing ? When(closing->started + ClosingTab::length) : std::nullopt;
}

When oldest_join_due(OmbrivantelView const& view)
{
    auto const& joins = view.sc2_ui.pending_joins;
    return joins.empty() ? std::nullopt : When(joins.front().requested_at + PendingJoin::patience);
}

void give_up_oldest_join(OmbrivantelView& view, Instant)
{
    report_join_failure(view, view.sc2_ui.pending_joins.front().key, std::nullopt);
}

When group_search_due(OmbrivantelView const& view)
{
    auto const& search = view.sc2_ui.groups.search;
    return search ? When(search->due) : std::nullopt;
}

void send_group_search(OmbrivantelView& view, Instant)
{
    view.sc2_session().send(SessionCommand::SearchClubs{std::exchange(view.sc2_ui.groups.search, {})->query});
}

When answered_invitation_due(OmbrivantelView const& view)
{
    return earliest(view.sc2_ui.pending_invitations, [](auto const& invitation) { return invitation.remove_at; });
}

void remove_answered_invitations(OmbrivantelView& view, Instant now)
{
    std::erase_if(view.sc2_ui.pending_invitations,
                  [now](auto const& invitation) { return is_due(invitation.remove_at, now); });
}

/// Something that waits for its time. Meeting it clears or moves the deadline.
struct Deadline {
    When (*when)(OmbrivantelView const&);
    void (*meet)(OmbrivantelView&, Instant now);
};

constexpr Deadline deadlines[] = {
    {connection_modal_due, dismiss_connection_modals},
    {[](auto& view) { return view.warning_notice ? view.warning_notice->close_at : std::nullopt; },
     [](auto& view, Instant) { finish_closing_warning(view); }},
    {[](auto& view) { return view.update_dialog.close_at; }, end_update_dialog},
    {[](auto& view) { return view.update_dialog.manual_check_deadline; },
     [](auto& view, Instant) { give_up_update_check(view); }},
    {[](auto& view) { return view.shell_overlay.close_at; },
     [](auto& view, Instant) { overlays::clear_overlay(view); }},
    {[](auto& view) { return games_list::next_board_step(view.games); },
     [](auto& view, Instant now) { games_list::step_preview_state(view.games, now); }},
    {closing_tab_due, finish_closing_tab},
    {oldest_join_due, give_up_oldest_join},
    {group_search_due, send_group_search},
    {[](auto& view) { return view.sc2_ui.roster_batch.due_at(); }, apply_due_rosters},
    {answered_invitation_due, remove_answered_invitations},
};

} // namespace

bool meet_deadlines(OmbrivantelView& view, Instant now)
{
    bool met_any = false;
    for (auto const& deadline : deadlines)
        for (; is_due(deadline.when(view), now); met_any = true)
            deadline.meet(view, now);
    return met_any;
}

std::optional<Instant> next_deadline(OmbrivantelView const& view)
{
    return earliest(deadlines, [&view](Deadline const& deadline) { return deadline.when(view); });
}

} // namespace app
