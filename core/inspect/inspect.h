#pragma once
#include "core/capture/capture_store.h"
#include "core/inspect/inspected.h"

#include <optional>
#include <vector>

namespace sc2 {
class NativeProtocol;
}

/// Makes named fields of captured traffic. It all happens on the thread that asks, and none of it can fail.
namespace inspect {

/// The names of the store's records after the one with this sequence number, or of all; oldest first. What can't be
/// read is left out.
std::vector<InspectedRecord> inspected_records_since(std::optional<std::uint64_t> sequence = {},
                                                     CaptureStore const& = capture_store());

/// Nothing for a native record without a service, and for a received one that doesn't decode.
std::optional<InspectedRecord> inspect_traffic(CapturedRecord, sc2::NativeProtocol const&, Detail = Detail::Fields);

/// A record of which only the names were known, with its fields.
InspectedRecord opened(InspectedRecord const&);

/// Three chat joins to explore while nothing is captured. All have the sequence number 0.
std::vector<InspectedRecord> sample_records(Clock const& = real_clock());

} // namespace inspect
