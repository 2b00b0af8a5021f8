#pragma once
#include "core/capture/captured.h"
#include "core/inspect/inspected.h"

namespace inspect {

/// Shows a request or a response as the HTTP/1.1 text that it would have been on the wire.
InspectedRecord inspect_http(HttpCapture const&, Detail = Detail::Fields);

} // namespace inspect
