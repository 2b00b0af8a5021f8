#pragma once

#include "app/products/scr/scr_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// Answers whether there is anything new to draw.
bool apply_scr_event(OmbrivantelView&, session::ClientEvent);

/// With the time of day. Answers whether there is a channel to take it.
bool push_transcript_line(OmbrivantelView&, ScrTranscriptEntry::Content);

} // namespace app
