#pragma once

#include "app/state/client_view.h"

namespace app {

/// The friends-and-whispers panel of the active game, on a backdrop that covers the window.
toolkit::Element render_social_modal(OmbrivantelView&, toolkit::Window const&);

// What it consists of.

/// The conversations under WHISPERS, and under FRIENDS the friends who have none: a column of rows.
toolkit::Element render_social_lists(OmbrivantelView&);
toolkit::Element render_conversation_header(OmbrivantelView&);
/// The messages, and the input beneath them.
toolkit::Element render_conversation_pane(OmbrivantelView&);

} // namespace app
