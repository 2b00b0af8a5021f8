#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/bsn/bits.h"
#include "core/games/sc2/bsn/value.h"
#include "core/games/sc2/metadata/type.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace sc2 {
class NativeProtocol;
}

namespace sc2::bsn {

/// Whether an Obfuscated struct without a wire layout may be sent in the declared order of its members.
enum class Reflection { Refused, Allowed };

struct DecodedValue {
    BsnValue value;
    std::uint64_t bit_count = 0;
};

struct TracedValue {
    BsnValue value;
    std::uint64_t bit_count = 0;
    /// Each value is followed by its parts.
    inspect::FieldTraces traces;
};

CoreResult<BsnValue> decode_value(NativeProtocol const&, BitReader&, TypeId, Reflection);

/// Decodes the value that starts at `start_bit`, with reflection refused.
CoreResult<DecodedValue> decode_value_at(NativeProtocol const&, TypeId, ByteView,
                                         std::optional<std::uint64_t> bit_count = std::nullopt,
                                         std::uint64_t start_bit = 0);

/// Decodes a whole record under the label "value", with reflection refused.
CoreResult<TracedValue> decode_value_traced(NativeProtocol const&, BitReader&, TypeId);

/// Decodes one field, for callers that handle the field order of the record themselves.
CoreResult<TracedValue> decode_field_traced(NativeProtocol const&, BitReader&, TypeId, std::string_view label,
                                            std::uint64_t depth, Reflection = Reflection::Allowed);

/// Like the overload above, but appends to the traces of earlier fields.
CoreResult<BsnValue> decode_field_traced(NativeProtocol const&, BitReader&, TypeId, std::string_view label,
                                         std::uint64_t depth, Reflection, inspect::FieldTraces&);

CoreResult<> encode(NativeProtocol const&, BitWriter&, TypeId, BsnValue const&, Reflection);

/// The value sent for an omitted member. Only void, optionals and empty structs have a default.
CoreResult<BsnValue> default_value(NativeProtocol const&, TypeId);

/// Computes the filler bits of one struct from the bytes that the record already has.
class Filler {
public:
    explicit Filler(std::uint32_t member_count) : state_(member_count) {}

    CoreResult<> write(BitWriter&, std::uint64_t width);

private:
    std::uint32_t state_;
};

} // namespace sc2::bsn
