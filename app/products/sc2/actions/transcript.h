#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

// Writing to the StarCraft II transcripts, and what clicks on their rows do.

namespace app {

/// Stamps it with the time of day. In the selected tab it fades in, and a view that was at the end stays there.
void push_transcript_entry(OmbrivantelView&, OpenChannel&, TranscriptEntry::Content);

/// Into the selected tab; without one, as a plain notice.
void append_notice(OmbrivantelView&, std::string text);

enum class MembershipChange { Joined, Left };

/// People who come or go shortly after one another share an entry; a busy channel gets one digest a minute.
void record_membership_change(OmbrivantelView&, OpenChannel&, MembershipChange, ChannelMember);

void toggle_membership_entry(OmbrivantelView&, TabId, EntryNumber);
/// One digest is open at a time.
void toggle_digest(OmbrivantelView&, TabId, EntryNumber);
/// Selects in the roster one of the people of a membership entry, or one of those whom a digest lists as joined.
void select_transcript_member(OmbrivantelView&, TabId, EntryNumber, std::size_t position);

} // namespace app
