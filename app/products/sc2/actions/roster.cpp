#include "app/products/sc2/actions/roster.h"

#include "system/trace.h"

#include <fmt/core.h>

#include <algorithm>

namespace app {
namespace {

void rebuild_roster(OmbrivantelView& view, OpenChannel& channel)
{
    auto& ui = view.sc2_ui;
    auto previous = std::exchange(channel.roster, build_roster_sections(channel, ui.relations));
    auto const ids = row_ids(channel.roster);
    if (channel.roster_selection && std::ranges::count(ids, *channel.roster_selection) == 0)
        channel.roster_selection.reset();

    if (&channel != ui.selected_channel())
        return;
    if (auto rows = ui::RowAnimation::between(row_ids(previous), ids))
        ui.roster_transition = {channel.tab_id, view.now(), std::move(*rows), std::move(previous)};
}

void apply_roster(OmbrivantelView& view, OpenChannel& channel, sc2::chat::ChannelRoster const& roster)
{
    std::vector<ChannelMember> members;
    members.reserve(roster.members.size());
    for (auto const& entry : roster.members)
        members.push_back(member_from_entry(entry, channel.members));

    channel.members = std::move(members);
    channel.roster_synced = roster.roster_complete;
    channel.fill_in_details();
    refresh_rosters(view, &channel);

    if (&channel == view.sc2_ui.selected_channel())
        trace_line(fmt::format("roster channel={} users={} visible={}", roster.channel_slot, channel.members.size(),
                               member_positions(channel.roster).size()));
}

void select_item(Sc2UiState& ui, OpenChannel& channel, std::size_t position)
{
    channel.roster_selection = std::get<ChannelMember>(channel.roster[position]).member_id;
    ui.roster_scroll->to_item(position);
}

} // namespace

void refresh_rosters(OmbrivantelView& view, OpenChannel* changed)
{
    auto& ui = view.sc2_ui;
    auto const before =
        std::exchange(ui.relations, RelationContext::collect(ui.channels, view.sc2_session().social.entries));
    bool const all = before != ui.relations;
    for (auto& channel : ui.channels)
        if (all || &channel == changed)
            rebuild_roster(view, channel);
}

void apply_due_rosters(OmbrivantelView& view, Instant now)
{
    for (auto const& [slot, roster] : view.sc2_ui.roster_batch.take_due(now))
        if (auto* const channel = view.sc2_ui.channel_on_slot(slot))
            apply_roster(view, *channel, roster);
}

void set_roster_filter(OmbrivantelView& view, std::string const& text)
{
    auto* const channel = view.sc2_ui.selected_channel();
    if (!channel || channel->filter_text == text)
        return;
    channel->filter_text = text;
    rebuild_roster(view, *channel);
}

void clear_roster_filter(OmbrivantelView& view)
{
    view.sc2_ui.roster_filter->clear();
    set_roster_filter(view, {});
}

void select_roster_row(OmbrivantelView& view, std::size_t index)
{
    auto* const channel = view.sc2_ui.selected_channel();
    if (!channel)
        return;
    if (auto const positions = member_positions(channel->roster); index < positions.size())
        select_item(view.sc2_ui, *channel, positions[index]);
}

void move_roster_selection(OmbrivantelView& view, std::ptrdiff_t step)
{
    auto* const channel = view.sc2_ui.selected_channel();
    if (!channel || channel->roster.empty())
        return;

    auto const positions = member_positions(channel->roster);
    auto const last = std::ssize(positions) - 1;
    auto const selected = std::ranges::find_if(positions, [channel](std::size_t position) {
        return row_id(channel->roster[position]) == channel->roster_selection;
    });
    auto index = step < 0 ? last : 0;
    if (selected != positions.end())
        index = std::clamp<std::ptrdiff_t>(selected - positions.begin() + step, 0, last);
    select_item(view.sc2_ui, *channel, positions[static_cast<std::size_t>(index)]);
}

void clear_roster_selection(OmbrivantelView& view)
{
    if (auto* const channel = view.sc2_ui.selected_channel())
        channel->roster_selection.reset();
}

void focus_roster(OmbrivantelView& view, toolkit::Window& window)
{
    view.sc2_ui.input_role = InputRole::Roster;
    view.sc2_ui.roster_filter->focus(window);
}

void drop_input_role(OmbrivantelView& view, toolkit::Window& window)
{
    view.sc2_ui.input_role = InputRole::None;
    window.focus(view.focus_handle);
}

void on_roster_hover(OmbrivantelView& view, toolkit::Window& window, bool hovered)
{
    auto const& ui = view.sc2_ui;
    if (hovered && !view.is_covered() && ui.selected_channel() && !ui.completion.wanted())
        focus_roster(view, window);
    if (!hovered && window.focused() == ui.roster_filter->focus_handle())
        drop_input_role(view, window);
}

void on_roster_row_click(OmbrivantelView& view, toolkit::Window& window, std::uint32_t member_id)
{
    focus_roster(view, window);
    if (auto* const channel = view.sc2_ui.selected_channel())
        channel->roster_selection = member_id;
}

} // namespace app
