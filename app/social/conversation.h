#pragma once

#include "app/state/client_view.h"

// The active game's open whisper conversation. The caller places both pieces.

namespace app {

toolkit::Element render_conversation_header(OmbrivantelView&);

/// The messages, and the input beneath them.
toolkit::Element render_conversation_pane(OmbrivantelView&);

} // namespace app
