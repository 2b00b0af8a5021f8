#pragma once

#include "toolkit/window.h"

namespace inspect {
class CaptureStore;
}

namespace app {

/// The view function of a protocol viewer, with a state of its own that keeps up with the store.
toolkit::View protocol_viewer_view(inspect::CaptureStore&);

/// One more window on the traffic of this process.
void open_protocol_viewer_window();

} // namespace app
