#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/bsn/bits.h"
#include "core/games/sc2/bsn/value.h"
#include "core/games/sc2/metadata/type.h"

#include <string_view>

namespace sc2 {

class NativeProtocol;
struct WireLayout;

/// One value for a custom codec to read.
struct CustomRead {
    NativeProtocol const& protocol;
    NativeTypeDescription const& type;
    WireLayout const& layout;
    bsn::BitReader& reader;
    /// Absent in a live decode, and with it the label and the depth.
    inspect::FieldTraces* traces = nullptr;
    std::string_view label;
    std::uint64_t depth = 0;
};

/// Reads a type whose form on the wire no order of its members describes. Only the server sends such types.
struct CustomCodec {
    std::string_view type_name;
    CoreResult<BsnValue> (*decode)(CustomRead const&);
    char const* encode_refusal;
    /// It takes the order of the members and the filler between them from the schema's `wire:` line.
    bool follows_layout_fields;
};

CustomCodec const* custom_codec_for(std::string_view type_name);

} // namespace sc2
