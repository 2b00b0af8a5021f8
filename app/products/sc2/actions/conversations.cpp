#include "app/products/sc2/actions/conversations.h"

#include "app/chat/composed_line.h"
#include "app/chat/typing.h"
#include "app/products/sc2/actions/invitations.h"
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
        view.preferences.save_open_channels(view.sc2_ui->tab_keys(), view.account.id);
}

void on_tab_selected(Sc2UiState& ui)
{
    auto* const channel = ui.selected_channel();
    ui.inputs.roster_filter->reset(channel ? channel->roster.filter : "");
    if (!channel)
        return;
    channel->unread = false;
    // A drag may have been released over another tab.
    channel->transcript.selection->dragging = false;
}

/// Must be called before the tab is removed or assigned to another channel.
void report_draft_unsent(OmbrivantelView& view, OpenChannel& channel)
{
    view.sc2_session().report_unsent(std::exchange(channel.draft, {}), channel.title);
}

/// The party has no tab, so it is selected only if no other conversation is open.
void select_a_tab_over_the_party(Sc2UiState& ui)
{
    auto const* const selected = ui.selected_channel();
    auto const tab = std::ranges::find_if_not(ui.tabs.open, &OpenChannel::is_party);
    if (!selected || !selected->is_party() || tab == ui.tabs.open.end())
        return;
    ui.tabs.selected = ui.tabs.position_of(*tab);
    on_tab_selected(ui);
}

OpenChannel& append_channel(Sc2UiState& ui, ConversationKey const& key)
{
    ui.tabs.add(OpenChannel(key)).title = ui.title_of(key);
    select_a_tab_over_the_party(ui);
    return ui.tabs.open.back();
}

void forget_pending_join(Sc2UiState& ui, ConversationKey const& key)
{
    std::erase_if(ui.pending_joins, [&key](PendingJoin const& join) { return join.key == key; });
}

OpenChannel take_channel(OmbrivantelView& view, std::size_t position)
{
    auto& ui = *view.sc2_ui;
    bool const was_selected = ui.tabs.selected == position;
    report_draft_unsent(view, ui.tabs.open[position]);
    auto taken = ui.tabs.take(position);
    if (was_selected)
        on_tab_selected(ui);
    select_a_tab_over_the_party(ui);

    forget_pending_join(ui, taken.key);

    refresh_rosters(view);
    return taken;
}

void request_join(OmbrivantelView& view, ConversationKey const& key)
{
    auto const& session = view.sc2_session();
    // Offline, the next `Connect` request includes the tab. During a sign-in, which may take minutes, the join waits
    // for the session to start, so no timeout is set.
    if (session.status.under_way())
        session.send(SessionCommand::Join{key});
    if (session.status.connected())
        view.sc2_ui->pending_joins.push_back({key, view.now()});
}

void reopen(OmbrivantelView& view, OpenChannel const& channel)
{
    auto& ui = *view.sc2_ui;
    if (ui.tabs.motion.is_closing(channel.tab_id))
        ui.tabs.motion.closing.reset();
    select_tab(view, ui.tabs.position_of(channel));

    bool const pending = std::ranges::count(ui.pending_joins, channel.key, &PendingJoin::key) > 0;
    if (!channel.joined() && !pending && view.sc2_session().status.connected())
        request_join(view, channel.key);
}

/// Whether this is the channel "General", into which the service puts the user at sign-in if the requested channel is
/// not available.
bool is_fallback(OmbrivantelView const& view, ConversationKey const& key)
{
    return !view.sc2_session().status.connected() && key.is<ConversationKey::Public>() &&
           strings::equal_ignoring_ascii_case(view.sc2_ui->title_of(key), ConversationKey::general().fallback_title());
}

/// Assigns the fallback channel to a public tab that can no longer be joined, or to a new tab.
OpenChannel& adopt_fallback(OmbrivantelView& view, ConversationKey const& key)
{
    auto& ui = *view.sc2_ui;
    auto const stale = std::ranges::find_if(ui.tabs.open, [&ui](OpenChannel const& channel) {
        auto const* open = channel.key.get_if<ConversationKey::Public>();
        return open && !channel.joined() &&
               (open->id == sc2::default_public_channel || !ui.directory.public_channels.contains(open->id));
    });
    auto& channel = stale != ui.tabs.open.end() ? *stale : append_channel(ui, key);
    if (channel.key != key)
        report_draft_unsent(view, channel);
    channel.key = key;
    channel.title = ui.title_of(key);
    persist_open_channels(view);
    return channel;
}

/// Returns null if the user has closed the tab meanwhile.
OpenChannel* channel_for_join(OmbrivantelView& view, ConversationKey const& key)
{
    if (auto* const waiting = view.sc2_ui->channel_with_key(key))
        return waiting;
    if (key.is<ConversationKey::Party>())
        return &append_channel(*view.sc2_ui, key);
    return is_fallback(view, key) ? &adopt_fallback(view, key) : nullptr;
}

void remove_refused_tab(OmbrivantelView& view, TabId tab_id)
{
    auto& ui = *view.sc2_ui;
    auto const* const channel = ui.tabs.with_id(tab_id);
    if (!channel || channel->joined())
        return;

    auto const refused = take_channel(view, ui.tabs.position_of(*channel));
    if (ui.tab_keys().empty()) {
        auto const& general = append_channel(ui, ConversationKey::general());
        if (general.key != refused.key && view.sc2_session().status.connected())
            request_join(view, general.key);
    }
    persist_open_channels(view);
}

void remove_party(OmbrivantelView& view, OpenChannel const& party)
{
    auto& ui = *view.sc2_ui;
    // An unfinished "/p" command must not go to the next party.
    auto& composer = *ui.inputs.composer;
    if (auto const command = composer::parse_slash_command(composer.text());
        command && command->kind == ComposerTokenKind::Party) {
        view.sc2_session().report_unsent(composer.text());
        view.sc2_session().composer_paused = true;
        composer.reset();
    }
    take_channel(view, ui.tabs.position_of(party));
}

void start_anew(Sc2UiState& ui, std::vector<ConversationKey> const& keys)
{
    // The inputs are replaced too, because their undo history contains typed text.
    auto old = std::exchange(ui, {});
    ui.directory = std::move(old.directory);
    ui.tabs.next_id = old.tabs.next_id;
    ui.next_invitation_id = old.next_invitation_id;

    for (auto const& key : keys)
        append_channel(ui, key);
    if (keys.empty())
        append_channel(ui, ConversationKey::general());
}

} // namespace

void restore_tabs(OmbrivantelView& view)
{
    view.preferences.forget_group_names();
    auto const group_names = view.preferences.load_group_names();
    for (auto& key : view.preferences.load_open_channels()) {
        auto& channel = view.sc2_ui->tabs.add(OpenChannel(std::move(key)));
        if (auto const* club = channel.key.get_if<ConversationKey::Club>(); club && group_names.contains(club->id))
            channel.title = group_names.at(club->id);
    }
}

OpenChannel const* composer_channel(OmbrivantelView const& view)
{
    auto const* const party = view.sc2_ui->party();
    return party && party->audience() == view.sc2_session().picked ? party : view.sc2_ui->selected_channel();
}

void open_conversation(OmbrivantelView& view, ConversationKey const& key)
{
    auto& ui = *view.sc2_ui;
    if (auto const* open = ui.channel_with_key(key))
        return reopen(view, *open);
    auto const complain = [&view](std::string text) {
        pause_composer(view); // The next line is meant for the channel that could not be opened.
        append_notice(view, std::move(text));
    };
    if (ui.tab_keys().size() >= max_open_channels)
        return complain(
            fmt::format("You can be in {} channels at once. Close one to join another.", max_open_channels));
    if (auto const* named = key.get_if<ConversationKey::Private>();
        named && unicode::character_count(named->name) > longest_channel_name) {
        view.sc2_session().report_unsent(named->name); // The name may be a line that was meant for the chat.
        return complain(fmt::format("Channel names can have at most {} characters.", longest_channel_name));
    }

    select_tab(view, ui.tabs.position_of(append_channel(ui, key)));
    persist_open_channels(view);
    if (auto const* const club = key.get_if<ConversationKey::Club>())
        if (auto const name = ui.groups.name_of(club->id))
            view.preferences.save_group_name(club->id, *name);
    request_join(view, key);
}

void select_tab(OmbrivantelView& view, std::size_t position)
{
    show_tab(view, position);
    if (auto const* const picked = view.sc2_ui->selected_channel())
        pick_audience(view, picked->audience());
}

void show_tab(OmbrivantelView& view, std::size_t position)
{
    auto& ui = *view.sc2_ui;
    auto const* const previous = ui.selected_channel();
    if (!ui.tabs.select(position, view.now()))
        return;
    if (previous)
        ui.tab_transition = {*previous, view.now()};
    on_tab_selected(ui);
}

void move_tab(OmbrivantelView& view, ui::TabMove move)
{
    if (!view.sc2_ui->tabs.move(move))
        return;
    persist_open_channels(view);
    trace_line(fmt::format("reordered tab {} to {}", move.from, move.to));
}

void finish_closing_tab(OmbrivantelView& view, Instant now)
{
    auto& ui = *view.sc2_ui;
    auto const position = ui.tabs.finish_closing(now);
    if (!position)
        return;
    bool const was_selected = position == ui.tabs.selected;
    auto closed = take_channel(view, *position);
    if (closed.channel_slot)
        view.sc2_session().send(SessionCommand::Leave{*closed.channel_slot, closed.audience()});
    if (was_selected)
        ui.tab_transition = {std::move(closed), now};

    persist_open_channels(view);
    trace_line(fmt::format("closed tab {}", *position));
}

void refuse_tab(OmbrivantelView& view, TabId tab_id, std::string why)
{
    show_channel_error(view, std::move(why), {ProductKind::StarCraft2, tab_id, [view = &view, tab_id] {
                                                  remove_refused_tab(*view, tab_id);
                                              }});
}

void confirm_join(OmbrivantelView& view, sc2::chat::ChannelJoined const& joined)
{
    auto& ui = *view.sc2_ui;
    forget_pending_join(ui, joined.key);
    ui.roster_batch.drop(joined.channel_slot);
    if (auto const* const party = joined.key.get_if<ConversationKey::Party>()) {
        if (auto const* const former = ui.party(); former && former->key != joined.key)
            remove_party(view, *former);
        mark_party_joined(view, party->number);
    }
    if (auto* const previous_holder = ui.channel_on_slot(joined.channel_slot))
        previous_holder->detach();

    auto* const channel = channel_for_join(view, joined.key);
    if (!channel) {
        view.sc2_session().send(SessionCommand::Leave{joined.channel_slot, OpenChannel(joined.key).audience()});
        return;
    }
    channel->channel_slot = joined.channel_slot;
    channel->own_member_id = joined.local_member;
    channel->shard = joined.shard;
    channel->roster_synced = false;
    channel->members.clear();
    refresh_rosters(view, channel);

    withdraw_channel_error(view, ProductKind::StarCraft2, channel->tab_id);
    push_transcript_entry(view, *channel, TranscriptEntry::Joined{channel->title});
}

void report_join_failure(OmbrivantelView& view, std::optional<ConversationKey> key, std::optional<std::uint16_t> code)
{
    auto const reason = code ? sc2::battlenet_error_text(*code) : "Battle.net did not answer.";
    if (!key)
        return append_notice(view, "Could not join a channel: " + reason);

    forget_pending_join(*view.sc2_ui, *key);
    if (auto const* channel = view.sc2_ui->channel_with_key(*key); channel && !channel->joined())
        refuse_tab(view, channel->tab_id, fmt::format("Could not join {}: {}", channel->title, reason));
}

void end_party(OmbrivantelView& view)
{
    auto const* const party = view.sc2_ui->party();
    if (!party)
        return;
    remove_party(view, *party);
    append_notice(view, "You are no longer in the party.");
}

void detach_channels(OmbrivantelView& view)
{
    auto& ui = *view.sc2_ui;
    end_party(view);
    for (auto& channel : ui.tabs.open)
        channel.detach();
    ui.pending_joins.clear();
    ui.roster_batch.clear();
    withdraw_invitations(ui);
    ui.groups.own.clear();
    refresh_rosters(view);
}

void reset_conversations(OmbrivantelView& view)
{
    auto keys = view.sc2_ui->tab_keys();
    std::erase_if(keys, [](ConversationKey const& key) { return !key.is<ConversationKey::Public>(); });
    start_anew(*view.sc2_ui, keys);
    if (view.switches.live_mode)
        view.preferences.save_open_channels(keys);
}

void adopt_tabs(OmbrivantelView& view, std::uint64_t account_id)
{
    if (view.account.id == account_id)
        return;
    auto& ui = *view.sc2_ui;
    session::ConnectRequest const request{.rejoin = ui.tab_keys(),
                                          .open_before = view.preferences.load_channels_by_account()};
    if (auto const keys = request.rejoin_as(account_id); keys != request.rejoin) {
        for (auto& channel : ui.tabs.open)
            report_draft_unsent(view, channel);
        // The inputs are kept, since their text was typed after the previous account had signed out.
        auto inputs = std::move(ui.inputs);
        start_anew(ui, keys);
        if (!inputs.composer->text().empty())
            ui.inputs = std::move(inputs);
    }
    view.preferences.save_open_channels(ui.tab_keys(), account_id);
}

} // namespace app
