#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

// Adding entries to the StarCraft II transcripts, and handling clicks on their rows.

namespace app {

/// Adds an entry with the current time. In the selected tab, the entry fades in, and a transcript that was scrolled to
/// its end stays there.
void push_transcript_entry(OmbrivantelView&, OpenChannel&, TranscriptEntry::Content);

/// Adds a notice to the transcript of the selected tab. Without a tab, shows the notice in a dialog.
void append_notice(OmbrivantelView&, std::string text);

enum class MembershipChange { Joined, Left };

/// Changes that follow shortly after one another share an entry. A busy channel gets one digest a minute.
void record_membership_change(OmbrivantelView&, OpenChannel&, MembershipChange, ChannelMember);

void toggle_membership_entry(OmbrivantelView&, TabId, EntryNumber);
/// Only one digest is expanded at a time.
void toggle_digest(OmbrivantelView&, TabId, EntryNumber);
/// Selects a person from the transcript in the roster. `position` counts the people of a membership entry, or the
/// `joined` people of a digest.
void select_transcript_member(OmbrivantelView&, TabId, EntryNumber, std::size_t position);

} // namespace app
