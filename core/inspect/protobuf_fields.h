#pragma once
#include "core/capture/captured.h"
#include "core/inspect/inspected.h"

#include <span>
#include <string_view>

namespace inspect {

/// A protobuf message of unknown type, somewhere in a record.
struct ProtobufMessage {
    /// What the paths of its fields begin with.
    std::string_view prefix;
    ByteView bytes;
    /// Of `bytes` in the record.
    std::size_t offset = 0;
    BitRegion region = BitRegion::Payload;
    /// By field number. The others go by their numbers.
    std::span<std::string_view const> field_names;
    /// Counted from the start of the record.
    std::span<ByteRange const> blanked;
};

/// Appends a row for each field up to the first that can't be read, or is one too many. Messages inside it are not
/// opened.
void push_protobuf_fields(InspectedFields&, ProtobufMessage const&);

} // namespace inspect
