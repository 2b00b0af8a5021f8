#pragma once

#include "toolkit/window.h"

namespace app::protocol_viewer {

class ProtocolViewer;

/// The whole window, which hears the keys and follows the pointer.
toolkit::Element render_protocol_viewer(ProtocolViewer&, toolkit::Window&);

} // namespace app::protocol_viewer
