#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/metadata/type.h"
#include "core/inspect/inspected.h"

#include <optional>
#include <string>

namespace inspect {

/// What stands behind the routing header of a native record.
struct NativePayload {
    /// "Battlenet::Client::Chat::SendMessage".
    std::string type_name;
    /// If it was read as a type of the schema.
    std::optional<sc2::TypeId> type_id;
    InspectedFields rows;
    std::uint64_t end_bit = 0;
};

/// Appends a decoder's traces, with "payload" for the "value" at the start of their paths. The first is the whole
/// value, and each of the others comes to stand below a row that holds its bits.
void push_traces(InspectedFields&, FieldTraces);

struct TypeNameParts {
    std::string_view service;
    std::string_view short_name;
};

/// The last two parts of the name. The service of a name without parts is "Native".
TypeNameParts split_type_name(std::string_view);

} // namespace inspect
