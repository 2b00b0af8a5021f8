/*
 * Lists the timed work of the StarCraft II view as pairs of functions: one reads from the UI state
 * when something is due, or none, and the other does it. The actions rely on that check and remove
 * what was due from the state, so the same deadline doesn't come up again.
 */
#include "app/products/sc2/deadlines.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/roster.h"

namespace app {

namespace {

using When = std::optional<Instant>;

When oldest_join_due(OmbrivantelView const& view)
{
    // All joins have the same timeout, so the front one expires first as long as new joins are
    // appended.
    auto const& joins = view.sc2_ui->pending_joins;
    return joins.empty() ? std::nullopt : When(joins.front().requested_at + PendingJoin::timeout);
}

// Needs a pending join, because front() of an empty list is undefined.
void give_up_oldest_join(OmbrivantelView& view, Instant)
{
    report_join_failure(view, view.sc2_ui->pending_joins.front().key, std::nullopt);
}

When group_search_due(OmbrivantelView const& view)
{
    auto const& search = view.sc2_ui->groups.search;
    return search ? When(search->due) : std::nullopt;
}

void send_group_search(OmbrivantelView& view, Instant)
{
    // The exchange empties `search` while taking its query, so each search is sent once.
    view.sc2_session().send(SessionCommand::SearchClubs{std::exchange(view.sc2_ui->groups.search, {})->query});
}

When answered_invitation_due(OmbrivantelView const& view)
{
    return earliest(view.sc2_ui->pending_invitations, [](auto const& invitation) { return invitation.remove_at; });
}

void remove_answered_invitations(OmbrivantelView& view, Instant now)
{
    // Removes all invitations that are due by `now`, not just the earliest.
    std::erase_if(view.sc2_ui->pending_invitations,
                  [now](auto const& invitation) { return is_due(invitation.remove_at, now); });
}

constexpr Deadline deadlines[] = {
    {[](auto& view) { return view.sc2_ui->tabs.motion.closing_due(); }, finish_closing_tab},
    {oldest_join_due, give_up_oldest_join},
    {group_search_due, send_group_search},
    {[](auto& view) { return view.sc2_ui->roster_batch.due_at(); }, apply_due_rosters},
    {answered_invitation_due, remove_answered_invitations},
};

} // namespace

std::span<Deadline const> sc2_deadlines()
{
    return deadlines;
}

} // namespace app
