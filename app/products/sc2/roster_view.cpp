#include "app/products/sc2/roster_view.h"

#include "app/products/sc2/actions/roster.h"
#include "system/overloaded.h"
#include "ui/foundation/easing.h"
#include "ui/foundation/scrollbar.h"
#include "ui/products/list_rows.h"
#include "ui/products/sc2/roster_panel.h"
#include "ui/products/sc2/roster_row.h"

#include <fmt/core.h>

#include <algorithm>

namespace app {

using namespace toolkit;

namespace {

constexpr float slot_height = ui::bar_row_height;

std::string kind_word(ConversationKey const& key)
{
    return key.is<ConversationKey::Public>()    ? "Public"
           : key.is<ConversationKey::Private>() ? "Private"
           : key.is<ConversationKey::Club>()    ? "Group"
                                                : "Party";
}

std::string head_count(OpenChannel const* channel, bool focused)
{
    size_t const members = channel ? channel->members.size() : 0;
    if (channel && !channel->filter_text.empty())
        return fmt::format("{} / {}", member_positions(channel->roster).size(), members);
    if (focused)
        return "type to filter";
    return fmt::format("{} {}", members, !channel || channel->roster_synced ? "online" : "syncing");
}

Element still_row(OpenChannel const& channel, RosterListItem const& item)
{
    return std::visit(
        Overloaded{
            [](RosterHeader const& header) { return ui::sc2::render_section_header(header.group, header.count); },
            [&](ChannelMember const& member) {
                return ui::sc2::render_row_body(member, channel.roster_selection == member.member_id);
            },
        },
        item);
}

Element live_row(OmbrivantelView& view, OpenChannel const& channel, RosterListItem const& item)
{
    auto const* member = std::get_if<ChannelMember>(&item);
    if (!member)
        return still_row(channel, item);
    auto const select = [view = &view, id = member->member_id](Event const& click) {
        click.stop();
        on_roster_row_click(*view, *click.window, id);
    };
    return ui::sc2::RosterRow{*member, channel.title, channel.roster_selection == member->member_id, select}.render();
}

Element steady_list(OmbrivantelView& view, OpenChannel const* channel)
{
    return uniform_list(
        view.sc2_ui.roster_scroll, channel ? channel->roster.size() : 0, slot_height,
        [view = &view, channel](size_t index) { return live_row(*view, *channel, channel->roster[index]); });
}

/// While rows slide in and out their slots differ in height. Those out of view are left empty.
Element changing_list(OmbrivantelView& view, OpenChannel const& channel, RosterTransition const& transition)
{
    auto const& scroll = view.sc2_ui.roster_scroll;
    float const progress = ui::eased_progress(transition.started, view.frame_instant, transition.rows.duration());
    auto const list = div().col().scroll(scroll);
    float top = scroll->y;
    for (auto const [id, phase, index] : transition.rows.merged_rows(row_ids(channel.roster))) {
        ui::RowSlot const slot{.phase = phase,
                               .progress = progress,
                               .row_height = ui::sc2::roster_row_height,
                               .extra_height = slot_height - ui::sc2::roster_row_height};
        if (top + slot.height() < 0 || top > scroll->height)
            list.child(div().h(slot.height()).fixed());
        else if (phase == ui::RowPhase::Leaving)
            list.child(ui::animated_list_row(still_row(channel, transition.previous[index]), slot));
        else
            list.child(ui::animated_list_row(live_row(view, channel, channel.roster[index]), slot));
        top += slot.height();
    }
    return list;
}

Element live_list(OmbrivantelView& view, OpenChannel const* channel)
{
    auto const& transition = view.sc2_ui.roster_transition;
    bool const changing = channel && transition && transition->tab_id == channel->tab_id && !transition->rows.is_reset;
    auto const list = changing ? changing_list(view, *channel, *transition) : steady_list(view, channel);

    auto const area = ui::attach_scrollbar(list.id("roster-users").cover(), view.sc2_ui.roster_scroll);
    return area.id("roster-scroll")
        .on_press([view = &view](Event const& press) { focus_roster(*view, *press.window); })
        .on_click([view = &view] { clear_roster_selection(*view); })
        .on(Event::Wheel, [view = &view] { view->sc2_ui.roster_transition.reset(); })
        .on_hover([view = &view](bool hovered) { view->sc2_ui.roster_batch.set_hovered(hovered, view->now()); });
}

Element snapshot_list(OpenChannel const& channel, float scrolled_to)
{
    auto const still = new_scroll();
    still->set_y(scrolled_to);
    auto const list = uniform_list(still, channel.roster.size(), slot_height, [channel = &channel](size_t index) {
        return still_row(*channel, channel->roster[index]);
    });
    return list.id("roster-scroll-snapshot").cover();
}

} // namespace

Element render_roster_header(OmbrivantelView& view, OpenChannel const* channel, Showing showing)
{
    bool const focused = view.sc2_ui.input_role == InputRole::Roster;
    ui::sc2::RosterHeader header{
        .id = showing == Showing::Live ? "roster-header" : "roster-header-snapshot",
        .title = channel ? channel->title : "No channel",
        .subtitle = head_count(channel, focused),
        .accented = focused,
        .on_activate = [view = &view](Event const& click) { focus_roster(*view, *click.window); },
    };
    if (channel)
        header.channel_tooltip = {channel->title, kind_word(channel->key), channel->key.text(), channel->shard};
    if (channel && !channel->filter_text.empty()) {
        header.title += "  /  " + channel->filter_text;
        header.accented = true;
        header.on_clear = [view = &view] { clear_roster_filter(*view); };
    }
    return header.render();
}

Element render_sc2_roster(OmbrivantelView& view, OpenChannel const* channel, Showing showing)
{
    if (showing == Showing::Live)
        return live_list(view, channel);
    return channel ? snapshot_list(*channel, view.sc2_ui.roster_scroll->y) : Element{};
}

} // namespace app
