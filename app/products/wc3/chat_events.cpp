#include "app/products/wc3/chat_events.h"

#include "app/chat/composed_line.h"
#include "app/products/wc3/portraits.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/sessions/notices.h"
#include "core/battle_tag.h"
#include "system/overloaded.h"
#include "system/strings.h"

#include <fmt/core.h>

#include <set>
#include <unordered_set>

namespace app {
namespace {

using Entry = Wc3TranscriptEntry;
using Activity = wc3::Wc3Activity;
using session::ClientEvent;

constexpr auto game = ProductKind::Warcraft3;

void append(OmbrivantelView& view, Wc3ChannelTab& tab, Entry::Content content)
{
    Entry entry{view.timestamp(), std::move(content)};
    if (&tab == view.wc3_ui->tabs.shown())
        tab.transcript.append_in_view(std::move(entry), view.now());
    else
        tab.transcript.append(std::move(entry));
}

Wc3ChannelMember member_of(wc3::Wc3ChannelMember reported)
{
    using enum Wc3MemberStatus;
    constexpr Wc3MemberStatus statuses[] = {Offline, Online, Away, Busy}; // Indexed by `wc3::Wc3Status`.
    return {.member_id = reported.identity.account_id,
            .name = std::move(reported.name),
            .portrait = wc3_portrait_path(reported.avatar_id),
            .clan_tag = std::move(reported.clan_abbreviation),
            .status = statuses[static_cast<std::size_t>(reported.status)]};
}

void set_members(OmbrivantelView& view, wc3::Wc3ChannelRoster roster)
{
    auto& state = *view.wc3_ui;
    auto* const tab = state.tab_in_slot(roster.slot);
    if (!tab)
        return;
    // An account in the channel from two regions gets only one row, since rows are identified by account.
    std::unordered_set<std::uint64_t> accounts;
    tab->members.clear();
    for (auto& member : roster.members)
        if (accounts.insert(member.identity.account_id).second)
            tab->members.push_back(member_of(std::move(member)));

    if (auto& selection = tab->roster.selection; selection && !accounts.contains(*selection))
        selection.reset();
    if (tab == state.tabs.shown())
        state.refresh_selected_channel(view.now());
    refresh_friend_portraits(view);
}

void set_friends(OmbrivantelView& view, std::vector<wc3::Wc3Friend> const& friends)
{
    std::vector<SocialEntry> entries;
    for (auto const& person : friends) {
        auto& entry =
            entries.emplace_back(SocialEntry::of({person.battle_tag, {WhisperTarget::Wc3Account{person.account_id}}}));
        entry.presence = person.offline ? PresenceStatus::Offline : PresenceStatus::Available;
    }
    view.session(game).social.set_friends(std::move(entries));
    refresh_friend_portraits(view);
}

void set_public_halls(Wc3UiState& state, std::vector<std::string> const& names)
{
    std::set<std::string> const distinct(names.begin(), names.end());
    state.public_hall_names.assign(distinct.begin(), distinct.end());
}

void report_member(OmbrivantelView& view, std::uint8_t slot, std::string_view name, std::string_view action)
{
    if (auto* const tab = view.wc3_ui->tab_in_slot(slot))
        append(view, *tab, Entry::Notice{fmt::format("{} {} the channel.", strip_discriminator(name), action)});
}

Wc3ChannelTab& tab_for(OmbrivantelView& view, Activity::ChannelEntered const& entered)
{
    auto& state = *view.wc3_ui;
    if (auto* const known = state.tab_in_slot(entered.slot))
        return *known;
    // A channel that the user didn't request last is selected only if no joined channel is shown.
    auto const* const shown = state.tabs.shown();
    auto const& picked = view.session(game).picked;
    bool const is_selected = !shown || !shown->slot ||
                             (picked.key.empty() && strings::equal_ignoring_ascii_case(picked.name, entered.channel));
    if (auto* const left = state.tab_named(entered.channel); left && !left->slot) {
        left->slot = entered.slot;
        if (is_selected)
            state.select_tab(state.tabs.position_of(*left), view.now());
        return *left;
    }
    return is_selected ? state.open_channel(entered.slot, view.now()) : state.tabs.add({.slot = entered.slot});
}

void on(OmbrivantelView& view, Activity::ChannelEntered entered)
{
    auto& tab = tab_for(view, entered);
    tab.name = entered.channel;
    append(view, tab, Entry::Entered{std::move(entered.channel), entered.member_count});
}

void on(OmbrivantelView& view, Activity::ChannelLeft const& left)
{
    auto& state = *view.wc3_ui;
    auto const* const tab = state.tab_in_slot(left.slot);
    if (!tab)
        return;
    auto const farewell = fmt::format("You are no longer in {}.", tab->name);
    auto const closed = state.close_channel(state.tabs.position_of(*tab), view.now());
    view.session(game).report_unsent(closed.draft, closed.name);
    show_status_line(view, game, farewell);
}

void on(OmbrivantelView& view, Activity::MemberJoined const& joined)
{
    report_member(view, joined.slot, joined.name, "entered");
}

void on(OmbrivantelView& view, Activity::MemberLeft const& left)
{
    report_member(view, left.slot, left.name.value_or("A player"), "left");
}

void on(OmbrivantelView& view, Activity::ChannelNotice said)
{
    auto* const tab = view.wc3_ui->tab_in_slot(said.slot);
    if (!tab)
        return;
    append(view, *tab, Entry::ChatLine{std::move(said.text)});
    tab->unread = tab != view.wc3_ui->tabs.shown();
}

void on(OmbrivantelView& view, Activity::Whisper whisper)
{
    Addressee const peer{std::move(whisper.peer), {WhisperTarget::Wc3Account{whisper.account_id}}};
    view.session(game).social.record_whisper(peer, std::move(whisper.text), whisper.echo, view.timestamp());
}

/// Ignores notices without a channel, since each sign-in causes one and a dialog would only disturb the user.
void on(OmbrivantelView& view, Activity::Notice notice)
{
    if (auto* const tab = view.wc3_ui->tabs.shown(); tab && tab->slot)
        append(view, *tab, Entry::Notice{std::move(notice.text)});
}

} // namespace

bool apply_wc3_event(OmbrivantelView& view, ClientEvent event)
{
    auto& state = *view.wc3_ui;
    auto const on_activity = [&view](auto& activity) { on(view, std::move(activity)); };
    bool changed = true;
    std::visit(Overloaded{
                   [&](ClientEvent::Wc3Chat& e) { std::visit(on_activity, e.activity.what); },
                   [&](ClientEvent::Wc3ChannelMembers& e) { set_members(view, std::move(e.roster)); },
                   [&](ClientEvent::Wc3Friends& e) { set_friends(view, e.friends); },
                   [&](ClientEvent::Wc3Clan& e) { state.clan = std::move(e.clan); },
                   [&](ClientEvent::Wc3PublicChannels& e) { set_public_halls(state, e.names); },
                   [&](auto&) { changed = false; },
               },
               event.value);
    return changed && view.is_in_sight(game);
}

bool push_line(OmbrivantelView& view, std::string const& text)
{
    auto& tabs = view.wc3_ui->tabs;
    auto* const tab = tabs.shown();
    if (!tab || tabs.motion.is_closing(tab->tab_id))
        return false;
    append(view, *tab, Entry::Alert{text});
    tab->transcript.wants_end = true;
    return true;
}

} // namespace app
