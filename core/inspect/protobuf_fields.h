#pragma once
#include "core/capture/captured.h"
#include "core/inspect/inspected.h"

#include <span>
#include <string_view>

namespace inspect {

/// A protobuf message of unknown type, somewhere in a record.
struct ProtobufMessage {
    /// The start of each field's path.
    std::string_view prefix;
    ByteView bytes;
    /// The position of `bytes` in the record.
    std::size_t offset = 0;
    BitRegion region = BitRegion::Payload;
    /// Indexed by field number. Unnamed fields are shown by number.
    std::span<std::string_view const> field_names;
    /// Positions in the record, in ascending order.
    std::span<ByteRange const> blanked;
};

/// Appends a row for each field. Stops at the first field that can't be parsed, and at the row limit. Embedded messages
/// are not parsed.
void push_protobuf_fields(InspectedFields&, ProtobufMessage const&);

} // namespace inspect
