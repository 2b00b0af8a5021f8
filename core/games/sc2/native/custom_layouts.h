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
    /// Null in a live decode, which doesn't need the label and the depth either.
    inspect::FieldTraces* traces = nullptr;
    std::string_view label;
    std::uint64_t depth = 0;
};

/// Reads a type whose wire format a `wire:` line can't fully describe. Only the server sends such types.
struct CustomCodec {
    std::string_view type_name;
    CoreResult<BsnValue> (*decode)(CustomRead const&);
    char const* encode_refusal;
    /// Whether the schema's `wire:` line gives the order of the members and the filler between them.
    bool follows_layout_fields;
};

CustomCodec const* custom_codec_for(std::string_view type_name);

} // namespace sc2
