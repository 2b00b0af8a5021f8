#include "app/products/sc2/actions/conversations.h"

#include "app/products/sc2/actions/roster.h"
#include "app/products/sc2/actions/transcript.h"
#include "app/sessions/notices.h"
#include "core/games/sc2/native/records/error_codes.h"
#include "system/strings.h"
#include "system/trace.h"
#include "system/unicode.h"

#include <fmt/core.h>

#include <algorithm>

namespace app {
namespace {

constexpr std::size_t longest_channel_name = 31;

void persist_open_channels(OmbrivantelView const& view)
{
    if (view.switches.live_mode)
        view.preferences.save_open_channels(view.sc2_ui.tab_keys());
}

/// Puts the selected tab's own texts into the inputs.
void restore_active_draft(Sc2UiState& ui)
{
    auto* const channel = ui.selected_channel();
    ui.composer->set_text(channel ? channel->draft : "");
    ui.roster_filter->set_text(channel ? channel->filter_text : "");
    if (channel)
        channel->unread = false;
}

void begin_tab_transition(Sc2UiState& ui, OpenChannel left, Instant now)
{
    ui.tab_transition = {std::move(left), now};
    ui.roster_transition.reset();
}

void switch_to(OmbrivantelView& view, std::size_t position)
{
    auto& ui = view.sc2_ui;
    if (position == ui.selected)
        return;
    if (auto* const left = ui.selected_channel()) {
        left->draft = ui.composer->text();
        begin_tab_transition(ui, *left, view.now());
    }
    ui.selected = position;
    ui.tab_switched_at = view.now();
    restore_active_draft(ui);
    // The tabs share the composer, and an undo must not put one's draft in the place of another's.
    ui.composer->state.undo.clear();
    ui.composer->state.redo.clear();
}

/// The party has no tab, so it is selected only while it is all there is.
void select_a_tab_over_the_party(Sc2UiState& ui)
{
    auto const* const selected = ui.selected_channel();
    auto const tab = std::ranges::find_if_not(ui.channels, &OpenChannel::is_party);
    if (!selected || !selected->is_party() || tab == ui.channels.end())
        return;
    ui.selected = ui.position_of(*tab);
    restore_active_draft(ui);
}

OpenChannel& append_channel(Sc2UiState& ui, ConversationKey const& key)
{
    ui.tab_strip.cancel_drag();
    ui.channels.emplace_back(key, ui.next_tab_id++).title = ui.title_of(key);
    select_a_tab_over_the_party(ui);
    return ui.channels.back();
}

void forget_pending_join(Sc2UiState& ui, ConversationKey const& key)
{
    std::erase_if(ui.pending_joins, [&key](PendingJoin const& join) { return join.key == key; });
}

/// The selection stays on its tab, or passes to the one that moves into its place.
OpenChannel take_channel(OmbrivantelView& view, std::size_t position)
{
    auto& ui = view.sc2_ui;
    auto taken = std::move(ui.channels[position]);
    ui.channels.erase(ui.channels.begin() + static_cast<std::ptrdiff_t>(position));

    bool const was_selected = ui.selected == position;
    if (ui.selected > 0 && (ui.selected > position || ui.selected == ui.channels.size()))
        --ui.selected;
    if (was_selected)
        restore_active_draft(ui);
    select_a_tab_over_the_party(ui);

    forget_pending_join(ui, taken.key);
    ui.tab_strip.cancel_drag();
    ui.tab_animations.remove(taken.tab_id);
    refresh_rosters(view);
    return taken;
}

void request_join(OmbrivantelView& view, ConversationKey const& key)
{
    auto const& session = view.sc2_session();
    // Offline, the next `Connect` carries the tab. During a sign-in the request waits for it, for however long.
    if (session.status.under_way())
        session.send(SessionCommand::Join{key});
    if (session.status.connected())
        view.sc2_ui.pending_joins.push_back({key, view.now()});
}

void reopen(OmbrivantelView& view, OpenChannel const& channel)
{
    auto& ui = view.sc2_ui;
    if (ui.closing_tab && ui.closing_tab->tab_id == channel.tab_id)
        ui.closing_tab.reset();
    switch_to(view, ui.position_of(channel));

    bool const pending = std::ranges::count(ui.pending_joins, channel.key, &PendingJoin::key) > 0;
    if (!channel.joined() && !pending && view.sc2_session().status.connected())
        request_join(view, channel.key);
}

/// A sign-in that can't have the channel that it asked for lands in the one that the catalog calls "General".
bool is_fallback(OmbrivantelView const& view, ConversationKey const& key)
{
    return !view.sc2_session().status.connected() && key.is<ConversationKey::Public>() &&
           strings::equal_ignoring_ascii_case(view.sc2_ui.title_of(key), ConversationKey::general().fallback_title());
}

/// The fallback takes the place of a public tab that would never be joined, or gets a tab of its own.
OpenChannel& adopt_fallback(OmbrivantelView& view, ConversationKey const& key)
{
    auto& ui = view.sc2_ui;
    auto const stale = std::ranges::find_if(ui.channels, [&ui](OpenChannel const& channel) {
        auto const* open = channel.key.get_if<ConversationKey::Public>();
        return open && !channel.joined() &&
               (open->id == sc2::default_public_channel || !ui.directory.public_channels.contains(open->id));
    });
    auto& channel = stale != ui.channels.end() ? *stale : append_channel(ui, key);
    channel.key = key;
    channel.title = ui.title_of(key);
    persist_open_channels(view);
    return channel;
}

/// Null if the user has closed the tab meanwhile.
OpenChannel* channel_for_join(OmbrivantelView& view, ConversationKey const& key)
{
    if (auto* const waiting = view.sc2_ui.channel_with_key(key))
        return waiting;
    if (key.is<ConversationKey::Party>())
        return &append_channel(view.sc2_ui, key);
    return is_fallback(view, key) ? &adopt_fallback(view, key) : nullptr;
}

} // namespace

void open_conversation(OmbrivantelView& view, ConversationKey const& key)
{
    auto& ui = view.sc2_ui;
    if (auto const* open = ui.channel_with_key(key))
        return reopen(view, *open);
    if (ui.tab_keys().size() >= max_open_channels)
        return append_notice(
            view, fmt::format("You can be in {} channels at once. Close one to join another.", max_open_channels));
    if (auto const* named = key.get_if<ConversationKey::Private>();
        named && unicode::character_count(named->name) > longest_channel_name)
        return append_notice(view, fmt::format("Channel names can have at most {} characters.", longest_channel_name));

    switch_to(view, ui.position_of(append_channel(ui, key)));
    persist_open_channels(view);
    request_join(view, key);
}

void select_tab(OmbrivantelView& view, std::size_t position)
{
    if (position < view.sc2_ui.channels.size() && !view.shell_overlay.present())
        switch_to(view, position);
}

void move_tab(OmbrivantelView& view, ui::TabMove move)
{
    auto& ui = view.sc2_ui;
    if (move.from == move.to || std::max(move.from, move.to) >= ui.channels.size() || !ui.selected_channel())
        return;

    auto const selected_id = ui.selected_channel()->tab_id;
    auto const at = [&ui](std::size_t position) { return ui.channels.begin() + static_cast<std::ptrdiff_t>(position); };
    if (move.from < move.to)
        std::rotate(at(move.from), at(move.from + 1), at(move.to + 1));
    else
        std::rotate(at(move.to), at(move.from), at(move.from + 1));
    ui.selected = ui.position_of(*ui.channel_with_id(selected_id));

    persist_open_channels(view);
    trace_line(fmt::format("reordered tab {} to {}", move.from, move.to));
}

void finish_closing_tab(OmbrivantelView& view, Instant now)
{
    auto& ui = view.sc2_ui;
    auto const* const channel = ui.channel_with_id(std::exchange(ui.closing_tab, {})->tab_id);
    if (!channel)
        return;

    auto const position = ui.position_of(*channel);
    bool const was_selected = position == ui.selected;
    auto closed = take_channel(view, position);
    if (closed.channel_slot)
        view.sc2_session().send(SessionCommand::Leave{*closed.channel_slot});
    if (was_selected)
        begin_tab_transition(ui, std::move(closed), now);
    ui.tab_switched_at = now;

    persist_open_channels(view);
    trace_line(fmt::format("closed tab {}", position));
}

void remove_refused_tab(OmbrivantelView& view, TabId tab_id)
{
    auto& ui = view.sc2_ui;
    auto const* const channel = ui.channel_with_id(tab_id);
    if (!channel || channel->joined())
        return;

    auto const refused = take_channel(view, ui.position_of(*channel));
    if (ui.tab_keys().empty()) {
        auto const& general = append_channel(ui, ConversationKey::general());
        if (general.key != refused.key && view.sc2_session().status.connected())
            request_join(view, general.key);
    }
    persist_open_channels(view);
}

void confirm_join(OmbrivantelView& view, sc2::chat::ChannelJoined const& joined)
{
    auto& ui = view.sc2_ui;
    forget_pending_join(ui, joined.key);
    ui.roster_batch.drop(joined.channel_slot);
    if (auto* const previous_holder = ui.channel_on_slot(joined.channel_slot))
        previous_holder->detach();

    auto* const channel = channel_for_join(view, joined.key);
    if (!channel) {
        view.sc2_session().send(SessionCommand::Leave{joined.channel_slot});
        return;
    }
    channel->channel_slot = joined.channel_slot;
    channel->own_member_id = joined.local_member;
    channel->shard = joined.shard;
    channel->roster_synced = false;
    channel->members.clear();
    refresh_rosters(view, channel);

    if (view.warning_notice && view.warning_notice->tab_id == channel->tab_id)
        view.warning_notice.reset();
    push_transcript_entry(view, *channel, TranscriptEntry::Joined{channel->title});
}

void report_join_failure(OmbrivantelView& view, std::optional<ConversationKey> key, std::optional<std::uint16_t> code)
{
    auto const reason = code ? sc2::battlenet_error_text(*code) : "Battle.net did not answer.";
    if (!key)
        return append_notice(view, "Could not join a channel: " + reason);

    forget_pending_join(view.sc2_ui, *key);
    if (auto const* channel = view.sc2_ui.channel_with_key(*key); channel && !channel->joined())
        show_channel_error(view, fmt::format("Could not join {}: {}", channel->title, reason), channel->tab_id);
}

void end_party(OmbrivantelView& view)
{
    auto& ui = view.sc2_ui;
    ui.party_mode = false;
    if (auto const* party = ui.channel_with_key(ConversationKey::Party{}))
        take_channel(view, ui.position_of(*party));
}

void detach_channels(OmbrivantelView& view)
{
    auto& ui = view.sc2_ui;
    end_party(view);
    for (auto& channel : ui.channels)
        channel.detach();
    ui.pending_joins.clear();
    ui.roster_batch.clear();
    ui.pending_invitations.clear();
    ui.groups.own.clear();
    refresh_rosters(view);
}

void reset_conversations(OmbrivantelView& view)
{
    auto& ui = view.sc2_ui;
    // New inputs too: the old ones remember what was typed, for undoing.
    auto old = std::exchange(ui, {});
    ui.directory = std::move(old.directory);
    ui.next_tab_id = old.next_tab_id;
    ui.next_invitation_id = old.next_invitation_id;

    for (auto& channel : old.channels)
        if (!channel.is_party())
            ui.channels.emplace_back(std::move(channel.key), channel.tab_id).title = std::move(channel.title);
    if (ui.channels.empty())
        append_channel(ui, ConversationKey::general());
}

} // namespace app
