/*
 * Turns received member lists into the rosters on show. Lists wait in a batch until they are due,
 * then replace the members of their channel. Each replacement goes through refresh_rosters, which
 * collects the user's relations anew and decides whether one roster or all of them must be
 * rebuilt.
 */
#include "app/products/sc2/actions/roster.h"

#include "system/trace.h"

#include <fmt/core.h>

namespace app {
namespace {

void rebuild_roster(OmbrivantelView& view, OpenChannel& channel)
{
    channel.roster.show(build_roster_sections(channel, view.sc2_ui->relations), view.now());
}

void apply_roster(OmbrivantelView& view, OpenChannel& channel, sc2::chat::ChannelRoster const& roster)
{
    std::vector<ChannelMember> members;
    members.reserve(roster.members.size());
    // Each new member is built with the old list at hand, so that list must stay intact until the
    // loop is done.
    for (auto const& entry : roster.members)
        members.push_back(member_from_entry(entry, channel.members));

    channel.members = std::move(members);
    channel.roster_synced = roster.roster_complete;
    channel.fill_in_details();
    // Must follow the change of members, since the relations are collected from the open channels.
    refresh_rosters(view, &channel);

    if (&channel == view.sc2_ui->selected_channel())
        trace_line(fmt::format("roster channel={} users={} visible={}", roster.channel_slot, channel.members.size(),
                               channel.roster.people_shown()));
}

} // namespace

void refresh_rosters(OmbrivantelView& view, OpenChannel* changed)
{
    auto& ui = *view.sc2_ui;
    // Stores the new relations and keeps the old ones for the comparison. Rebuilding reads
    // `ui.relations`, so the new value must be in place before the loop below.
    auto const before =
        std::exchange(ui.relations, RelationContext::collect(ui.tabs.open, view.sc2_session().social.entries));
    bool const all = before != ui.relations;
    for (auto& channel : ui.tabs.open)
        if (all || &channel == changed)
            rebuild_roster(view, channel);
}

void apply_due_rosters(OmbrivantelView& view, Instant now)
{
    // A list whose slot no longer belongs to a channel is dropped.
    for (auto const& [slot, roster] : view.sc2_ui->roster_batch.take_due(now))
        if (auto* const channel = view.sc2_ui->channel_on_slot(slot))
            apply_roster(view, *channel, roster);
}

void set_roster_filter(OmbrivantelView& view, std::string const& text)
{
    auto* const channel = view.sc2_ui->selected_channel();
    if (channel && channel->roster.take_filter(text))
        rebuild_roster(view, *channel);
}

} // namespace app
