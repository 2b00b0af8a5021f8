#pragma once

#include "toolkit/element.h"

namespace app::protocol_viewer {

class ProtocolViewer;

/// The capture's two controls and the window's buttons, with the band below them.
toolkit::Element render_title_bar(ProtocolViewer&);

} // namespace app::protocol_viewer
