#pragma once

#include "app/protocol_viewer/model/pane_layout.h"
#include "toolkit/element.h"

namespace app::protocol_viewer {

/// A drag changes the size of its pane, which is `size` now. A double click restores it.
toolkit::Element splitter(PaneLayout&, SplitterKind, float size);

} // namespace app::protocol_viewer
