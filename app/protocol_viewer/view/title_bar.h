#pragma once

#include "toolkit/element.h"

namespace app::protocol_viewer {

class ProtocolViewer;

/// The buttons for pausing and clearing the capture, the window's own buttons, and the band below.
toolkit::Element render_title_bar(ProtocolViewer&);

} // namespace app::protocol_viewer
