#pragma once

#include "toolkit/element.h"

namespace app::protocol_viewer {

class ProtocolViewer;

/// The middle column: the open record bit by bit, and below that byte by byte.
toolkit::Element render_wire_column(ProtocolViewer&);

} // namespace app::protocol_viewer
