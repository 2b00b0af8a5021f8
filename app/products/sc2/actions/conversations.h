#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

// Opening, selecting and removing StarCraft II conversations.

namespace app {

/// Those that were open when the client last ran.
void restore_tabs(OmbrivantelView&);

/// Where a plain line goes: to the party, if the user has picked that, or into the selected tab.
OpenChannel const* listener(OmbrivantelView const&);

/// Selects the tab with this key, or opens one and asks to join. Never for the party.
void open_conversation(OmbrivantelView&, ConversationKey const&);

/// Shows the tab, and picks it as the composer's audience.
void select_tab(OmbrivantelView&, std::size_t position);
/// Leaves the composer's audience as it is.
void show_tab(OmbrivantelView&, std::size_t position);

void move_tab(OmbrivantelView&, ui::TabMove);

/// Leaves and removes the tab whose closing has ended.
void finish_closing_tab(OmbrivantelView&, Instant now);

/// Tells why we were refused or put out of a tab. It goes with the notice unless it has been joined by then, and
/// "General" takes the place of the last one.
void refuse_tab(OmbrivantelView&, TabId, std::string why);

/// Binds the tab that waits for this join, or makes one.
void confirm_join(OmbrivantelView&, sc2::chat::ChannelJoined const&);

/// Without a key, the refusal answers none of our joins. Without a code, the service did not answer.
void report_join_failure(OmbrivantelView&, std::optional<ConversationKey>, std::optional<std::uint16_t> code);

/// Drops the party's conversation, if there is one.
void end_party(OmbrivantelView&);

/// The session is over: its slots, requests and invitations mean nothing any more. What was said stays.
void detach_channels(OmbrivantelView&);

/// At a sign-out: nothing of the account stays but its public tabs.
void reset_conversations(OmbrivantelView&);
/// The tabs that this account had open return, and nobody else's private ones stay.
void adopt_tabs(OmbrivantelView&, std::uint64_t account_id);

} // namespace app
