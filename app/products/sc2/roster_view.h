#pragma once

#include "app/products/sc2/transcript_view.h"

namespace app {

/// The roster's header: the conversation's title, its filter and its member count. Covers the parent element.
toolkit::Element render_roster_header(OmbrivantelView&, OpenChannel const*, Showing);

/// The member list of a conversation. Covers the parent element. As a `Snapshot`, the list takes no input.
toolkit::Element render_sc2_roster(OmbrivantelView&, OpenChannel const*, Showing);

} // namespace app
