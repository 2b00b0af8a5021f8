#include "app/products/wc3/wc3_ui_state.h"

#include "app/chat/plain_roster.h"
#include "core/battle_tag.h"
#include "system/find.h"
#include "system/strings.h"

namespace app {
namespace {

Wc3ChannelMember const* find_member(TabSet<Wc3ChannelTab> const& tabs, auto const& is_wanted)
{
    auto const* found = tabs.shown() ? first_where(tabs.shown()->members, is_wanted) : nullptr;
    for (auto tab = tabs.open.begin(); !found && tab != tabs.open.end(); ++tab)
        found = first_where(tab->members, is_wanted);
    return found;
}

bool matches_name_or_clan(Wc3ChannelMember const& member, std::string_view query)
{
    return ui::matches_filter(member.name, query) || (member.clan_tag && ui::matches_filter(*member.clan_tag, query));
}

RosterPlace place_of(Wc3ChannelMember const& member)
{
    return {member.status == Wc3MemberStatus::Away || member.status == Wc3MemberStatus::Offline,
            strip_discriminator(member.name)};
}

} // namespace

Wc3ChannelTab* Wc3UiState::tab_in_slot(std::uint8_t slot)
{
    return first_with(tabs.open, slot, &Wc3ChannelTab::slot);
}

Wc3ChannelTab* Wc3UiState::tab_named(std::string_view name)
{
    return first_where(tabs.open,
                       [name](auto const& tab) { return strings::equal_ignoring_ascii_case(tab.name, name); });
}

Wc3ChannelMember const* Wc3UiState::own_member(Account const& account) const
{
    // Searches by id first, since a member with the user's name may be a namesake.
    if (auto const* const user = find_member(tabs, [&](auto const& member) { return member.member_id == account.id; }))
        return user;
    if (!account.name)
        return nullptr;
    return find_member(tabs, [wanted = strip_discriminator(*account.name)](auto const& member) {
        return strings::equal_ignoring_ascii_case(strip_discriminator(member.name), wanted);
    });
}

void Wc3UiState::select_tab(std::size_t position, Instant now)
{
    if (position == tabs.selected || position >= tabs.open.size())
        return;
    auto previous = turn_from_selected();
    tabs.select(position, now);
    turn_to_selected(std::move(previous), now);
}

Wc3ChannelTab Wc3UiState::close_channel(std::size_t position, Instant now)
{
    if (position != tabs.selected)
        return tabs.take(position);
    auto previous = turn_from_selected();
    auto closed = tabs.take(position);
    turn_to_selected(std::move(previous), now);
    return closed;
}

Wc3ChannelTab& Wc3UiState::open_channel(std::uint8_t slot, Instant now)
{
    auto previous = turn_from_selected();
    auto& tab = tabs.add({.slot = slot});
    tabs.select(tabs.position_of(tab), now);
    turn_to_selected(std::move(previous), now);
    return tab;
}

void Wc3UiState::refresh_selected_channel(Instant now)
{
    if (auto* const tab = tabs.shown())
        tab->roster.show(plain_roster_rows(tab->members, tab->roster.filter, matches_name_or_clan, place_of), now);
}

void Wc3UiState::disconnect(Instant now)
{
    for (auto& tab : tabs.open) {
        tab.slot.reset();
        tab.members.clear();
    }
    refresh_selected_channel(now);
    public_hall_names.clear();
    clan = {};
    clan_scroll = toolkit::new_scroll();
}

bool Wc3UiState::settle(Instant now)
{
    bool const tabs_move = tabs.motion.settle(now);
    return (tabs.shown() && settle_channel(*tabs.shown(), now)) || tabs_move;
}

Wc3UiState::RosterRows Wc3UiState::turn_from_selected()
{
    auto* const tab = tabs.shown();
    if (!tab)
        return {};
    tab->transcript.selection->clear_selection();
    tab->roster.take_filter(inputs.roster_filter->text());
    tab->roster.transition.reset();
    return std::exchange(tab->roster.rows, {});
}

void Wc3UiState::turn_to_selected(RosterRows previous, Instant now)
{
    auto* const tab = tabs.shown();
    inputs.roster_filter->reset(tab ? tab->roster.filter : "");
    if (!tab)
        return;
    tab->unread = false;
    tab->transcript.scroll->to_end();
    tab->roster.rows = std::move(previous);
    refresh_selected_channel(now);
}

} // namespace app
