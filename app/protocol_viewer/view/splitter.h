#pragma once

#include "app/protocol_viewer/model/pane_layout.h"
#include "toolkit/element.h"

namespace app::protocol_viewer {

/// Dragging the splitter resizes its pane, whose current size is `size`. A double click restores the default size.
toolkit::Element splitter(PaneLayout&, SplitterKind, float size);

} // namespace app::protocol_viewer
