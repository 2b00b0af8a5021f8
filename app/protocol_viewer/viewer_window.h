#pragma once

#include "toolkit/window.h"

namespace inspect {
class CaptureStore;
}

namespace app {

/// The view function of one protocol viewer. Owns the viewer's state, and updates it when the store has new records.
toolkit::View protocol_viewer_view(inspect::CaptureStore&);

/// Opens another viewer for the traffic of this process.
void open_protocol_viewer_window();

} // namespace app
