#pragma once
#include "core/capture/captured.h"
#include "core/inspect/inspected.h"

namespace inspect {

/// Names an RPC message and lists the fields of its header and body, as far as its bytes go.
InspectedRecord inspect_bgs(BgsCapture const&, Detail = Detail::Fields);

} // namespace inspect
