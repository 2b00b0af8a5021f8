#pragma once

#include "app/products/sc2/transcript_view.h"

namespace app {

/// A conversation's title and head count, or the filter that is being typed. It covers its parent.
toolkit::Element render_roster_header(OmbrivantelView&, OpenChannel const*, Showing);

/// The list of a conversation's people, covering its parent. A snapshot is a still picture that takes no input.
toolkit::Element render_sc2_roster(OmbrivantelView&, OpenChannel const*, Showing);

} // namespace app
