#pragma once
#include "core/capture/capture_store.h"
#include "core/inspect/inspected.h"

#include <optional>
#include <vector>

namespace sc2 {
class NativeProtocol;
}

/// Turns captured traffic into named fields. All functions run on the calling thread, and none can fail.
namespace inspect {

/// Returns the store's records after this sequence number, or all, with their names only and the oldest first. Leaves
/// out records that don't decode.
std::vector<InspectedRecord> inspected_records_since(std::optional<std::uint64_t> sequence = {},
                                                     CaptureStore const& = capture_store());

/// Absent for a native record without a service, and for a received one that doesn't decode.
std::optional<InspectedRecord> inspect_traffic(CapturedRecord, sc2::NativeProtocol const&, Detail = Detail::Fields);

/// Returns a listed record with its fields, which a list leaves out.
InspectedRecord opened(InspectedRecord const&);

/// Three chat joins to explore while nothing is captured. All have the sequence number 0.
std::vector<InspectedRecord> sample_records(Clock const& = real_clock());

} // namespace inspect
