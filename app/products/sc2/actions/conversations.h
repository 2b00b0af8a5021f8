#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

// Opening, selecting and removing StarCraft II conversations.

namespace app {

/// Opens the tabs that were open when the client last ran.
void restore_tabs(OmbrivantelView&);

/// Returns the conversation that gets plain lines from the composer: the party if the user has picked it, or else the
/// selected tab.
OpenChannel const* composer_channel(OmbrivantelView const&);

/// Selects the tab of this conversation, or opens a tab and requests the join. Not for the party, which has no tab.
void open_conversation(OmbrivantelView&, ConversationKey const&);

/// Shows the tab, and picks it as the composer's audience.
void select_tab(OmbrivantelView&, std::size_t position);
/// Shows the tab without changing the composer's audience.
void show_tab(OmbrivantelView&, std::size_t position);

void move_tab(OmbrivantelView&, ui::TabMove);

/// Removes the tab whose closing animation has ended, and leaves its channel.
void finish_closing_tab(OmbrivantelView&, Instant now);

/// Shows a notice that a join was refused or that the user was removed from a channel. Closing the notice removes the
/// tab, unless the channel has been joined meanwhile. "General" replaces the last tab.
void refuse_tab(OmbrivantelView&, TabId, std::string why);

/// Assigns the joined channel to its tab. If the user has closed the tab meanwhile, leaves the channel.
void confirm_join(OmbrivantelView&, sc2::chat::ChannelJoined const&);

/// The key is absent if the failure matches no pending join. The code is absent if the service gave none, for example
/// because it did not answer in time.
void report_join_failure(OmbrivantelView&, std::optional<ConversationKey>, std::optional<std::uint16_t> code);

/// Removes the conversation of the party, if there is one, and says so in the transcript.
void end_party(OmbrivantelView&);

/// After the end of a session: removes the party, pending joins and invitations, and marks all channels as not joined.
/// Transcripts stay.
void detach_channels(OmbrivantelView&);

/// At a sign-out: removes all data of the account except for its tabs of public channels, which are emptied.
void reset_conversations(OmbrivantelView&);
/// At a sign-in: restores the tabs that this account had open, and removes private tabs of any other account.
void adopt_tabs(OmbrivantelView&, std::uint64_t account_id);

} // namespace app
