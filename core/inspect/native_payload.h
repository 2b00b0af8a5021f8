#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/metadata/type.h"
#include "core/inspect/inspected.h"

#include <optional>
#include <string>

namespace inspect {

/// The part of a native record after the routing header.
struct NativePayload {
    /// "Battlenet::Client::Chat::SendMessage".
    std::string type_name;
    /// Set if the payload was decoded as a type of the schema.
    std::optional<sc2::TypeId> type_id;
    InspectedFields rows;
    std::uint64_t end_bit = 0;
};

/// Appends a row for each trace, with "payload" instead of "value" at the start of its path. The first trace must be
/// the whole value. Every other row is placed below a row that contains its bits.
void push_traces(InspectedFields&, FieldTraces);

struct TypeNameParts {
    std::string_view service;
    std::string_view short_name;
};

/// The last two parts of the name. The service of a name without parts is "Native".
TypeNameParts split_type_name(std::string_view);

} // namespace inspect
