#pragma once

#include "app/state/client_view.h"

namespace app {

/// The friends-and-whispers panel of the active game, on a backdrop that covers the window.
toolkit::Element render_social_modal(OmbrivantelView&, toolkit::Window const&);

// The parts of the panel.

/// A column of rows: WHISPERS with the conversations, and FRIENDS with the friends who have no conversation.
toolkit::Element render_social_lists(OmbrivantelView&);
toolkit::Element render_conversation_header(OmbrivantelView&);
/// The messages of the open conversation, with the input below.
toolkit::Element render_conversation_pane(OmbrivantelView&);

} // namespace app
