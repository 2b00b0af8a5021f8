#pragma once

#include "toolkit/element.h"

namespace app::protocol_viewer {

class ProtocolViewer;

/// The right pane: the open record's fields, as a tree.
toolkit::Element render_field_pane(ProtocolViewer&);

} // namespace app::protocol_viewer
