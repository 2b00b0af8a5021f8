#pragma once
#include "core/capture/captured.h"
#include "core/inspect/inspected.h"

#include <optional>

namespace sc2 {
class NativeProtocol;
}

namespace inspect {

/// Shows a record of the native protocol: its route, what is in doubt about it, its fields and its padding.
/// Nothing for one without a service, and for a received one that doesn't decode.
std::optional<InspectedRecord> inspect_native(NativeCapture const&, sc2::NativeProtocol const&,
                                              Detail = Detail::Fields);

} // namespace inspect
