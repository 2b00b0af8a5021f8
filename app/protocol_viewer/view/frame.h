#pragma once

#include "toolkit/window.h"

namespace app::protocol_viewer {

class ProtocolViewer;

/// The whole window. Handles its keys and pointer movements.
toolkit::Element render_protocol_viewer(ProtocolViewer&, toolkit::Window&);

} // namespace app::protocol_viewer
