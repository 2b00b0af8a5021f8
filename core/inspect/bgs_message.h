#pragma once
#include "core/capture/captured.h"
#include "core/inspect/inspected.h"

namespace inspect {

/// Names an RPC message and lists the fields of its header and body, as far as they can be parsed.
InspectedRecord inspect_bgs(BgsCapture const&, Detail = Detail::Fields);

} // namespace inspect
