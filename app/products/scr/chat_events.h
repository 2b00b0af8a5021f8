#pragma once

#include "app/products/scr/scr_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// Returns whether a new frame is needed.
bool apply_scr_event(OmbrivantelView&, session::ClientEvent);

/// Adds a line with the current time to the transcript. Returns false if there is no channel.
bool push_transcript_line(OmbrivantelView&, ScrTranscriptEntry::Content);

} // namespace app
