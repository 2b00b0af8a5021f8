#pragma once
#include "core/games/sc2/native/records/record.h"
#include "core/inspect/inspected.h"

#include <nlohmann/json_fwd.hpp>

/// Shows native records and values without exact bit ranges, for decoders that trace none.
namespace inspect {

/// `{"ChatMessage": {"channel_index": 2, ...}}`. Fails for a number that needs more than 64 bits.
CoreResult<nlohmann::ordered_json> to_json(sc2::NativeRecord const&);

/// Appends a row for the value and for each value inside it, all with the same range.
void push_bsn_value_fields(InspectedFields&, std::string const& path, sc2::BsnValue const&, std::uint64_t start_bit,
                           std::uint64_t end_bit, std::uint64_t depth);

/// Appends the row "payload" and all below it.
void push_decoded_payload(InspectedFields&, sc2::NativeRecord const&, std::uint64_t start_bit, std::uint64_t end_bit);

} // namespace inspect
