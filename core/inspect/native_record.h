#pragma once
#include "core/capture/captured.h"
#include "core/inspect/inspected.h"

#include <optional>

namespace sc2 {
class NativeProtocol;
}

namespace inspect {

/// Lists the route, notes on unverified parts, the fields and the padding of a native record. Absent for a record
/// without a service, and for a received one that doesn't decode.
std::optional<InspectedRecord> inspect_native(NativeCapture const&, sc2::NativeProtocol const&,
                                              Detail = Detail::Fields);

} // namespace inspect
