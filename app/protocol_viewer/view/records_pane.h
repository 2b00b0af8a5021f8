#pragma once

#include "toolkit/element.h"

namespace app::protocol_viewer {

class ProtocolViewer;

/// The left pane: search, service chips and the list of records.
toolkit::Element render_records_pane(ProtocolViewer&);

} // namespace app::protocol_viewer
