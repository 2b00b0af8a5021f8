/*
 * Draws a conversation's roster header and member list, either live or as a still picture. Both
 * forms of the list share one description of its rows. The live one also gets the frame's time and
 * reports hovering to the roster batch, while the snapshot only copies the scroll position. The
 * channel may be null in both functions.
 */
#include "app/products/sc2/roster_view.h"

#include "app/chat/roster_list.h"
#include "app/products/sc2/actions/roster.h"
#include "ui/products/roster_panel.h"
#include "ui/products/sc2/roster.h"
#include "ui/products/sc2/tooltips.h"

#include <fmt/core.h>

namespace app {

using namespace toolkit;

namespace {

std::string kind_word(ConversationKey const& key)
{
    // The party is what remains after the other three, so a new kind of key would also be called
    // "Party" until it gets a case.
    return key.is<ConversationKey::Public>()    ? "Public"
           : key.is<ConversationKey::Private>() ? "Private"
           : key.is<ConversationKey::Club>()    ? "Group"
                                                : "Party";
}

std::string head_count(OpenChannel const* channel, bool focused)
{
    size_t const members = channel ? channel->members.size() : 0;
    // A filter takes precedence over the hint, so with two members and one match the text is "1 /
    // 2" even while the user types.
    if (channel && !channel->roster.filter.empty())
        return fmt::format("{} / {}", channel->roster.people_shown(), members);
    if (focused)
        return "type to filter";
    // The condition groups as (!channel || roster_synced), so a null channel is not read and gives
    // "0 online".
    return fmt::format("{} {}", members, !channel || channel->roster_synced ? "online" : "syncing");
}

RosterList<ChannelMember> list_of(OmbrivantelView& view, OpenChannel const* channel)
{
    auto* const state = view.sc2_ui.get();
    return {
        .id = "roster-scroll",
        .shown = [state] { return state->selected_channel() ? &state->selected_channel()->roster : nullptr; },
        .view = &view,
        .row_height = ui::sc2::roster_row_height,
        .heading =
            [](RosterHeading heading) { return ui::sc2::header_row(RosterGroup{heading.section}, heading.count); },
        .person =
            [channel](ChannelMember const& member, bool selected, Listener on_click) {
                return ui::sc2::roster_row(member, channel->title, selected, on_click);
            },
    };
}

Element snapshot_list(RosterList<ChannelMember> const& list, Roster<ChannelMember> const* roster)
{
    // The snapshot has a scroll of its own that starts at the live position, so neither list moves
    // the other.
    auto const still = new_scroll();
    still->set_y(roster->scroll->y);
    // The list is captured by value because rows are built after this function has returned. The
    // roster is captured as a pointer and must outlive the element.
    auto const row = [list, roster](size_t index) { return list.still(*roster, roster->rows[index]); };
    return uniform_list(still, roster->rows.size(), list.row_height + list.gap, row)
        .id("roster-scroll-snapshot")
        .cover();
}

} // namespace

Element render_roster_header(OmbrivantelView& view, OpenChannel const* channel, Showing showing)
{
    auto* const inputs = &view.sc2_ui->inputs;
    bool const focused = inputs->role() == InputRole::Roster;
    ui::RosterHeader const header{
        .product = ProductKind::StarCraft2,
        .id = showing == Showing::Live ? "roster-header" : "roster-header-snapshot",
        .title = channel ? channel->title : "No channel",
        .detail = head_count(channel, focused),
        .filter = channel ? channel->roster.filter : std::string_view(),
        .focused = focused,
        .on_clear = [inputs] { inputs->roster_filter->clear(); },
    };
    if (!channel)
        return header.render();
    // The tooltip holds copies because it is rendered later, when the channel may be closed.
    ui::sc2::ChannelTooltip const tooltip{channel->title, kind_word(channel->key), channel->key.text(), channel->shard};
    return header.render().tooltip([tooltip] { return tooltip.render(); });
}

Element render_sc2_roster(OmbrivantelView& view, OpenChannel const* channel, Showing showing)
{
    auto const list = list_of(view, channel);
    // Without a channel the snapshot is an empty element, since snapshot_list reads the roster at
    // once.
    if (showing == Showing::Snapshot)
        return channel ? snapshot_list(list, &channel->roster) : Element{};
    return list.render(view.frame_instant).on_hover([view = &view](bool hovered) {
        view->sc2_ui->roster_batch.set_hovered(hovered, view->now());
    });
}

} // namespace app
